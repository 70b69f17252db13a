import { isGroup, isSeparator, type ListData, type ListDataEntry, type ListItem } from '#kit/behaviours/list-data.ts'

/** An item of the palette; one with `items` of its own opens them as a page. */
export interface CommandDataItem extends ListItem {
  readonly value: string
  readonly shortcut?: string
  readonly items?: CommandData
}
export type CommandData = ListData<CommandDataItem>

/** An item with the values of those that lead to it. */
export type PlacedItem = { readonly item: CommandDataItem; readonly path: readonly string[] }

/** The items of a page; nothing when the path leads nowhere. */
export function pageData(items: CommandData | undefined, pages: readonly string[]): CommandData | undefined {
  return pages.reduce<CommandData | undefined>(
    (data, page) => data?.flatMap(itemsIn).find(({ value }) => value === page)?.items,
    items,
  )
}

/** The items of the open page by their values, and of those elsewhere the ones whose values are none of its own. */
export function itemsByValue(
  items: CommandData | undefined,
  emptyItems: CommandData | undefined,
  pages: readonly string[],
): ReadonlyMap<string, PlacedItem> {
  const here = (pageData(items, pages) ?? []).flatMap(itemsIn).map(item => ({ item, path: pages }))
  const known = [...here, ...everyItem(items ?? []), ...everyItem(emptyItems ?? [])]
  // The first of several wins.
  return new Map(known.reverse().map(placed => [placed.item.value, placed]))
}

/** All items, those of nested pages after the ones that open them. */
export const everyItem = (data: CommandData, path: readonly string[] = []): readonly PlacedItem[] =>
  data.flatMap(itemsIn).flatMap(item => [{ item, path }, ...everyItem(item.items ?? [], [...path, item.value])])

function itemsIn(entry: ListDataEntry<CommandDataItem>): readonly CommandDataItem[] {
  if (typeof entry === 'string') return [{ value: entry, label: entry }]
  if (isGroup(entry)) return entry.items.flatMap(itemsIn)
  return isSeparator(entry) ? [] : [entry]
}
