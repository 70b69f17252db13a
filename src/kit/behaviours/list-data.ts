/** An item of a list that is given as data; components read further fields of their own. */
export type ListItem = {
  readonly value: unknown
  readonly label: string
  readonly keywords?: readonly string[]
  readonly disabled?: boolean
}
export type ListGroup<Item extends ListItem = ListItem> = {
  readonly type: 'group'
  readonly label?: string
  readonly items: readonly (string | Item)[]
}
export type ListSeparator = { readonly type: 'separator' }
export type ListDataEntry<Item extends ListItem = ListItem> = string | Item | ListGroup<Item> | ListSeparator

/** The `items` of list components. A string stands for an item with itself as value and label. */
export type ListData<Item extends ListItem = ListItem> = readonly ListDataEntry<Item>[]

export const isGroup = <Item extends ListItem>(entry: ListDataEntry<Item>): entry is ListGroup<Item> =>
  typeof entry === 'object' && 'type' in entry && entry.type === 'group'

export const isSeparator = (entry: ListDataEntry): entry is ListSeparator =>
  typeof entry === 'object' && 'type' in entry && entry.type === 'separator'

export const itemOf = <Item extends ListItem>(entry: string | Item): ListItem =>
  typeof entry === 'string' ? { value: entry, label: entry } : entry
