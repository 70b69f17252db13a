import { precedes } from '#kit/core/parts/document-order.ts'
import { keyOfValue } from '#kit/core/state/key-of-value.ts'
import type { ListFilter, ListFiltering } from './filter-items.ts'
import { keepFor, keepLast } from './keep-last.ts'
import type { ListData, ListItem } from './list-data.ts'
import { flattenItems, type ListEntry, type RenderedItem } from './list-entry.ts'
import type { ListOptions } from './list-options.ts'
import type { RenderedItems } from './rendered-items.ts'

export type ListEntries<Item extends ListItem = ListItem> = {
  /** What the list shows, in the order of display. */
  readonly entries: () => readonly ListEntry[]
  /** The data that the query leaves, and its items; nothing when the items are only rendered. */
  readonly visibleData: () => { readonly list: ListData<Item>; readonly flat: readonly ListEntry[] } | undefined
  /** The items of `items`, whatever the query. */
  readonly dataItems: () => readonly ListEntry[]
  /** The entry of a key that `items` or `emptyItems` hold. */
  readonly dataEntry: (key: string) => ListEntry | undefined
  readonly isQueryTyped: () => boolean
  /** Whether the query leaves an item that is rendered under this key. */
  readonly isShown: (key: string, item: ListItem, isPinned?: boolean) => boolean
}

/** Brings together the items that are given as data and those that are rendered as parts. */
export function createListEntries<Item extends ListItem>(
  options: ListOptions<Item>,
  filtering: ListFiltering,
  items: RenderedItems,
): ListEntries<Item> {
  const toKey = (value: unknown) => (options.toKey ? options.toKey(value) : keyOfValue(value))
  const isPartDisabled = (key: string) => items.get(key)?.disabled ?? false
  const flatten = keepFor((data: ListData) => flattenItems(data, toKey, isPartDisabled))
  const byKey = keepFor((entries: readonly ListEntry[]) => new Map(entries.map(entry => [entry.key, entry])))
  const isQueryTyped = () => !!options.query?.trim()

  const filterData = keepLast((data: ListData<Item>, query: string, filter: ListFilter | undefined, rank: boolean) => {
    const list = filtering.data(data, query, filter, rank)
    return { list, flat: flatten(list) }
  })
  const visibleData = () => {
    const showsEmpty = options.showEmpty ?? !isQueryTyped()
    const data = (showsEmpty ? options.emptyItems : undefined) ?? options.items
    return data && filterData(data, options.query ?? '', options.filter, options.rank ?? false)
  }
  const dataEntry = (key: string) => {
    for (const data of [options.items, options.emptyItems]) {
      const entry = data && byKey(flatten(data)).get(key)
      if (entry) return entry
    }
    return undefined
  }

  const withPinned = (flat: readonly ListEntry[]) => {
    if (items.pinned.size === 0) return flat
    const first = flat[0] && items.get(flat[0].key)?.el
    const pinned = items.list().filter(item => item.pinned)
    const isBefore = ({ el }: RenderedItem) => !!first?.isConnected && precedes(el, first)
    return [...pinned.filter(isBefore), ...flat, ...pinned.filter(item => !isBefore(item))]
  }
  const filterRendered = keepLast(
    (rendered: readonly RenderedItem[], query: string, filter: ListFilter | undefined, _labels: number) =>
      rendered.filter(item => item.pinned || filtering.matches(item, query, filter)),
  )

  return {
    entries: () => {
      const visible = visibleData()
      if (visible) return withPinned(visible.flat)
      const rendered = items.list()
      if (!isQueryTyped() || !options.filter) return rendered
      return filterRendered(rendered, options.query ?? '', options.filter, items.labels.version())
    },
    visibleData,
    dataItems: () => (options.items ? flatten(options.items) : []),
    dataEntry,
    isQueryTyped,
    isShown: (key, item, isPinned = false) => {
      if (!isQueryTyped()) return true
      const visible = visibleData()
      if (visible) return byKey(visible.flat).has(key) || !dataEntry(key)
      return isPinned || filtering.matches(item, options.query ?? '', options.filter)
    },
  }
}
