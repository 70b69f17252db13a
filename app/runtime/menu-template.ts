import type { MenuItemConstructorOptions } from 'electron'
import type { RuntimeContext } from './context.ts'
import type { Changing, Item, MenuItem } from './menu.ts'
import type { StoreTable } from './stores.ts'

type Template = MenuItemConstructorOptions[]

const SEPARATOR = { type: 'separator' } as const
/** The application's items in them stand in menus that the system has anyway. */
const WITHIN_STANDARD = new Set(['App', 'Edit', 'View'])

/** The menu bar: the system's usual menus with the application's items in them, then the application's own menus. */
export function menuTemplate<Stores extends StoreTable>(
  items: readonly MenuItem<RuntimeContext<Stores>>[],
  context: RuntimeContext<Stores>,
): Template {
  const itemsOf = (menu: string) =>
    itemTemplate(
      items.filter(item => item.menu === menu),
      context,
    )
  const own = [...new Set(items.map(item => item.menu))].filter(menu => !WITHIN_STANDARD.has(menu))
  return [
    process.platform === 'darwin' ? macMenu(context.app.name, itemsOf('App')) : fileMenu(itemsOf('App')),
    editMenu(itemsOf('Edit')),
    viewMenu(itemsOf('View')),
    ...own.map(menu => ({ label: menu, submenu: itemsOf(menu) })),
    { role: 'windowMenu' },
  ]
}

export const itemTemplate = <Stores extends StoreTable>(
  items: readonly Item<RuntimeContext<Stores>>[],
  context: RuntimeContext<Stores>,
): Template =>
  items.flatMap(item => {
    if (item.separator) return SEPARATOR
    const now = <Value extends string | boolean | undefined>(value: Changing<Value, RuntimeContext<Stores>>) =>
      typeof value === 'function' ? value(context) : value
    // Left out, so that the separators around hidden items fall together.
    if (now(item.visible) === false) return []
    const { checked, window, run } = item
    return {
      label: now(item.label),
      accelerator: now(item.accelerator),
      registerAccelerator: item.registerAccelerator,
      enabled: now(item.enabled),
      ...(checked !== undefined && { type: 'checkbox', checked: now(checked) }),
      click() {
        void (window ? context.windows.open(window) : run?.(context))
        // The system turns a check over by itself, whatever the click did.
        if (checked !== undefined) context.menu.refresh()
      },
    }
  })

const macMenu = (label: string, items: Template): MenuItemConstructorOptions => ({
  label,
  submenu: [
    { role: 'about' },
    SEPARATOR,
    ...items,
    SEPARATOR,
    { role: 'services' },
    SEPARATOR,
    { role: 'hide' },
    { role: 'hideOthers' },
    { role: 'unhide' },
    SEPARATOR,
    { role: 'quit' },
    { role: 'close', visible: false }, // for its keys: the Window menu of macOS has no such item
  ],
})

const fileMenu = (items: Template): MenuItemConstructorOptions => ({
  label: 'File',
  submenu: [...items, SEPARATOR, { role: 'quit' }],
})

/** The system's own, but for Undo and Redo: what the browser would take back isn't all that the page's editors know of. */
const editMenu = (undoAndRedo: Template): MenuItemConstructorOptions => ({
  label: 'Edit',
  submenu: [
    ...undoAndRedo,
    SEPARATOR,
    { role: 'cut' },
    { role: 'copy' },
    { role: 'paste' },
    ...(process.platform === 'darwin' ? macEditItems : otherEditItems),
  ],
})

const macEditItems: Template = [
  { role: 'pasteAndMatchStyle' },
  { role: 'delete' },
  { role: 'selectAll' },
  SEPARATOR,
  {
    label: 'Substitutions',
    submenu: [
      { role: 'showSubstitutions' },
      SEPARATOR,
      { role: 'toggleSmartQuotes' },
      { role: 'toggleSmartDashes' },
      { role: 'toggleTextReplacement' },
    ],
  },
  { label: 'Speech', submenu: [{ role: 'startSpeaking' }, { role: 'stopSpeaking' }] },
]
const otherEditItems: Template = [{ role: 'delete' }, SEPARATOR, { role: 'selectAll' }]

const viewMenu = (items: Template): MenuItemConstructorOptions => ({
  label: 'View',
  submenu: [
    { role: 'reload' },
    { role: 'forceReload' },
    { role: 'toggleDevTools' },
    SEPARATOR,
    { role: 'resetZoom' },
    { role: 'zoomIn' },
    { role: 'zoomIn', accelerator: 'CommandOrControl+=', visible: false }, // the same key as + without Shift
    { role: 'zoomOut' },
    SEPARATOR,
    { role: 'togglefullscreen' },
    SEPARATOR,
    ...items,
  ],
})
