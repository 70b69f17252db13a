import type { MenuItemConstructorOptions } from 'electron'
import type { RuntimeContext } from './context.ts'
import type { Changing, Item, MenuItem } from './menu.ts'
import type { StoreTable } from './stores.ts'

type Template = MenuItemConstructorOptions[]

const SEPARATOR = { type: 'separator' } as const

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
  const own = [...new Set(items.map(item => item.menu))].filter(menu => menu !== 'App' && menu !== 'View')
  return [
    process.platform === 'darwin' ? macMenu(context.app.name, itemsOf('App')) : fileMenu(itemsOf('App')),
    { role: 'editMenu' },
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
  ],
})

const fileMenu = (items: Template): MenuItemConstructorOptions => ({
  label: 'File',
  submenu: [...items, SEPARATOR, { role: 'quit' }],
})

const viewMenu = (items: Template): MenuItemConstructorOptions => ({
  label: 'View',
  submenu: [
    { role: 'reload' },
    { role: 'forceReload' },
    { role: 'toggleDevTools' },
    SEPARATOR,
    { role: 'resetZoom' },
    { role: 'zoomIn' },
    { role: 'zoomOut' },
    SEPARATOR,
    { role: 'togglefullscreen' },
    SEPARATOR,
    ...items,
  ],
})
