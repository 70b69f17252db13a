/** A menu as data; a text is an item with that value and label. */
export type MenuData = readonly MenuDataEntry[]
export type MenuDataEntry =
  | string
  | ActionData
  | CheckboxData
  | RadioGroupData
  | GroupData
  | SubmenuData
  | SeparatorData

type ItemData = { readonly value: string; readonly label: string; readonly disabled?: boolean }
export type ActionData = ItemData & {
  readonly type?: 'item'
  readonly shortcut?: string
  readonly closeOnSelect?: boolean
  readonly destructive?: boolean
}
export type CheckboxData = ItemData & {
  readonly type: 'checkbox'
  readonly checked?: boolean
  readonly defaultChecked?: boolean
  readonly closeOnSelect?: boolean
}
export type RadioGroupData = {
  readonly type: 'radio-group'
  readonly name: string
  readonly value?: string
  readonly defaultValue?: string
  readonly label?: string
  readonly items: readonly ItemData[]
}
export type GroupData = { readonly type: 'group'; readonly label?: string; readonly items: MenuData }
export type SubmenuData = {
  readonly type: 'submenu'
  readonly label: string
  readonly disabled?: boolean
  readonly items: MenuData
}
export type SeparatorData = { readonly type: 'separator' }

/** The items that a shortcut reaches while the menu is closed. */
export function itemsWithShortcut(items: MenuData): readonly { readonly value: string; readonly shortcut: string }[] {
  return items.flatMap(entry => {
    if (typeof entry === 'string') return []
    switch (entry.type) {
      case undefined:
      case 'item': {
        const { value, shortcut, disabled } = entry
        return shortcut && !disabled ? [{ value, shortcut }] : []
      }
      case 'group':
        return itemsWithShortcut(entry.items)
      case 'submenu':
        return entry.disabled ? [] : itemsWithShortcut(entry.items)
      default:
        return []
    }
  })
}
