import { EventEmitter } from 'node:events'
import { strictClass } from '../strict.ts'
import { focusedWindow } from '../windows/open-windows.ts'
import { roles } from './menu-roles.ts'

type Options = Electron.MenuItemConstructorOptions
type Closing = { readonly menu: Menu; readonly closed?: () => void }

let applicationMenu: Menu | null = null
let popup: Closing | undefined

export class MenuItem implements Pick<Electron.MenuItem, 'checked' | 'enabled' | 'id' | 'label' | 'visible'> {
  readonly id: string
  readonly type: NonNullable<Options['type']>
  readonly role: Options['role']
  readonly accelerator: string | null
  /** Some items only show their shortcut. */
  readonly takesKeys: boolean
  readonly submenu: Menu | null
  readonly menu: Menu
  label: string
  enabled: boolean
  visible: boolean
  checked: boolean
  /** What a click on the item does. */
  readonly click: () => void

  constructor(options: Options, menu = new Menu()) {
    const role = options.role ? roles[options.role] : undefined
    if (options.role && !role) throw new Error(`The desktop stand-in has no menu role ${options.role}`)
    const submenu =
      options.submenu ?? role?.submenu?.map(name => (name ? { role: name } : { type: 'separator' as const }))
    this.menu = menu
    this.id = options.id ?? ''
    this.type = options.type ?? (submenu ? 'submenu' : 'normal')
    this.role = options.role
    this.accelerator = options.accelerator ?? null
    this.takesKeys = options.registerAccelerator ?? true
    this.submenu = Array.isArray(submenu) ? Menu.buildFromTemplate(submenu) : ((submenu as unknown as Menu) ?? null)
    this.label = options.label ?? role?.label ?? ''
    this.enabled = options.enabled ?? true
    this.visible = options.visible ?? true
    this.checked = options.checked ?? false
    this.click = () => {
      if (this.type === 'checkbox') this.checked = !this.checked
      const window = focusedWindow()
      if (role) role.run?.(window)
      else options.click?.(this as never, window as never, {} as never)
    }
  }
}
strictClass(MenuItem)

export class Menu extends EventEmitter implements Pick<Electron.Menu, 'closePopup'> {
  readonly items: MenuItem[] = []

  static buildFromTemplate(template: (Options | MenuItem)[]) {
    const menu = new Menu()
    const isSeparator = (item?: Options | MenuItem) => !item || item.type === 'separator'
    // One separator is left of several in a row, and none at the ends.
    const items = template.filter((item, place) => !isSeparator(item) || !isSeparator(template[place - 1]))
    if (isSeparator(items.at(-1))) items.pop()
    for (const item of items) menu.append(item instanceof MenuItem ? item : new MenuItem(item, menu))
    return menu
  }

  static setApplicationMenu(menu: Menu | null) {
    applicationMenu = menu
  }

  static getApplicationMenu = () => applicationMenu

  append(item: MenuItem) {
    this.items.push(item)
  }

  getMenuItemById(id: string): MenuItem | null {
    for (const item of this.items) {
      const found = item.id === id ? item : item.submenu?.getMenuItemById(id)
      if (found) return found
    }
    return null
  }

  /** Some packages give the window in place of the options. */
  popup(options: Electron.PopupOptions = {}) {
    popup?.menu.closePopup()
    popup = { menu: this, closed: 'callback' in options ? options.callback : undefined }
    this.emit('menu-will-show', {})
  }

  closePopup() {
    if (popup?.menu !== this) return
    const { closed } = popup
    popup = undefined
    this.emit('menu-will-close', {})
    closed?.()
  }
}
strictClass(Menu)

export const openPopup = () => popup?.menu

/** Clicks the item that a person finds under these labels. */
export function clickItem(menu: Menu | null | undefined, labels: readonly string[]): void {
  const [label = '', ...rest] = labels
  const items = menu?.items.filter(item => item.visible && item.type !== 'separator') ?? []
  const item = items.find(item => item.label === label)
  if (!item) throw new Error(`No menu item "${label}", only: ${items.map(item => item.label).join(', ')}`)
  if (!item.enabled) throw new Error(`The menu item "${label}" is disabled`)
  if (rest.length > 0) return clickItem(item.submenu, rest)
  item.click()
}
