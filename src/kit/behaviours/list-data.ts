/** An item of a list that is given as data; components read further fields of their own. */
export type ListItem = {
  readonly value: unknown
  readonly label?: string
  readonly keywords?: readonly string[]
  readonly disabled?: boolean
}
export type ListGroup<Item extends ListItem = ListItem> = {
  readonly type: 'group'
  readonly items: readonly (string | Item)[]
}
export type ListSeparator = { readonly type: 'separator' }

/** The `items` of list components. A string stands for an item with itself as value and label. */
export type ListData<Item extends ListItem = ListItem> = readonly (string | Item | ListGroup<Item> | ListSeparator)[]

/** An item of flattened data: groups are opened, separators left out. */
export type ListEntry = {
  readonly key: string
  readonly value: unknown
  readonly label: string
  readonly keywords: readonly string[] | undefined
  readonly disabled: boolean
  /** "group-<position in the data>", for an item of a group. */
  readonly group: string | undefined
}
