import type { ListItem } from './list-data.ts'
import type { ItemMeta, ListEntry } from './list-entry.ts'
import type { ListEntries } from './list-entries.ts'
import type { ListOptions } from './list-options.ts'
import type { RenderedItems } from './rendered-items.ts'

/**
 * Codes of items, by their keys: "-" when the query hides one, the size of the list when the item shows its
 * position, then the component's own code. Each item selects its code, so that only those whose code changes render
 * again; what they show they ask the list.
 */
export type Listing = { readonly [key: string]: string }

/** Keys are any text, also names that every ordinary object has. */
const noCodes = (): Record<string, string> => Object.create(null) as Record<string, string>

export const emptyListing: Listing = Object.freeze(noCodes())

/** Gives the component's own code of an item. */
type CodeOf = (key: string, value: unknown) => string

export type ListListing = {
  /** Whether a part that renders is shown under the query. */
  readonly matches: (key: string, meta: ItemMeta) => boolean
  /** While nothing is filtered, `selectedKeys` are coded "s" without a look at every item. */
  readonly listing: (
    codeOf: CodeOf | undefined,
    selectedKeys: readonly string[] | undefined,
    previous: Listing,
  ) => Listing
  /**
   * Items that the query takes out of the data mostly leave the page with it, so a listing leaves them as they were.
   * This adds the codes of those that are still there, for once the page has drawn the data.
   */
  readonly withRemaining: (listing: Listing, codeOf: CodeOf | undefined) => Listing
  /** A new listing is needed when one of these changes. */
  readonly listingInputs: () => readonly unknown[]
  /** Whether a rendered group holds an item that the query leaves. */
  readonly groupMatches: (group: string) => boolean
}

export function createListListing(
  options: ListOptions,
  { entries, visibleData, dataEntry, isQueryTyped, isShown }: ListEntries,
  items: RenderedItems,
): ListListing {
  /** Items whose parts rendered last while the query hid them. */
  const hidden = new Set<string>()

  const itemOf = (key: string, { value, label, keywords }: ItemMeta): ListItem => ({
    value,
    get label() {
      const known = label ?? items.get(key)?.label ?? items.labels.get(key)?.label
      return known ?? (typeof value === 'string' ? value : '')
    },
    keywords,
  })

  const listPlainly = (selectedKeys: readonly string[]): Listing => {
    if (items.positioned.size === 0 && selectedKeys.length === 0) return emptyListing
    const codes = noCodes()
    const count = String(entries().length)
    for (const key of items.positioned) codes[key] = count
    for (const key of selectedKeys) codes[key] = `${codes[key] ?? ''}s`
    return codes
  }

  const codeOfItem = ({ key, value }: ListEntry, isVisible: boolean, count: string, codeOf: CodeOf | undefined) => {
    const own = codeOf?.(key, (dataEntry(key) ?? { value }).value) ?? ''
    return `${isVisible ? '' : '-'}${items.positioned.has(key) ? count : ''}${own}`
  }

  return {
    matches: (key, meta) => {
      const matches = isShown(key, itemOf(key, meta), meta.pinned)
      if (matches) hidden.delete(key)
      else hidden.add(key)
      return matches
    },
    listing: (codeOf, selectedKeys, previous) => {
      if (!isQueryTyped() && (!codeOf || selectedKeys)) return listPlainly(selectedKeys ?? [])
      const codes = noCodes()
      const shown = entries()
      const count = String(shown.length)
      // Items of the data render after this: only with their code do they notice when it goes.
      const listed = new Map([...items.list(), ...shown].map(item => [item.key, item]))
      for (const [key, item] of listed) {
        const isVisible = isShown(key, item, item.pinned)
        const mayLeave = !isVisible && !!visibleData()
        const code = mayLeave ? previous[key] : codeOfItem(item, isVisible, count, codeOf)
        // An item that came in hidden has no code yet whose end would show it.
        if (code || (isVisible && hidden.has(key) && !(key in previous))) codes[key] = code ?? ''
      }
      return codes
    },
    withRemaining: (listing, codeOf) => {
      if (!isQueryTyped() || !visibleData()) return listing
      const remaining = items.list().filter(item => !isShown(item.key, item, item.pinned))
      if (remaining.length === 0) return listing
      const codes = Object.assign(noCodes(), listing)
      const count = String(entries().length)
      for (const item of remaining) codes[item.key] = codeOfItem(item, false, count, codeOf)
      return codes
    },
    listingInputs: () => {
      const { query, filter, items: data, emptyItems, showEmpty, rank } = options
      const parts = visibleData() ? [items.pinned.size, 0] : [items.version(), items.labels.version()]
      return [...parts, query, filter, data, emptyItems, showEmpty, rank]
    },
    groupMatches: group =>
      !isQueryTyped() ||
      !!visibleData() ||
      items.list().some(item => item.group === group && isShown(item.key, item, item.pinned)),
  }
}
