import { filterByQuery, type ListFiltering } from './filter-items.ts'
import type { ListItem } from './list-data.ts'
import { createListEntries, type ListEntries } from './list-entries.ts'
import type { ItemMeta, ListEntry } from './list-entry.ts'
import { createListHighlight } from './list-highlight.ts'
import { createListListing, type ListListing } from './list-listing.ts'
import type { ListOptions } from './list-options.ts'
import { type ListStep, stepEntry } from './list-steps.ts'
import { createRenderedItems } from './rendered-items.ts'
import { createTypeahead } from './typeahead.ts'

export type ListNavigation<Item extends ListItem = ListItem> = ListListing &
  Pick<ListEntries<Item>, 'entries' | 'visibleData' | 'dataItems'> & {
    /** What the list knows of a key, also of one that is neither data nor rendered now. */
    readonly find: (key: string | null) => ListEntry | undefined
    /** Whether an entry can't be chosen. */
    readonly disabled: (entry: ListEntry) => boolean
    readonly isItemDisabled: (key: string) => boolean
    readonly highlight: (key: string | null, how?: { readonly focus?: boolean; readonly event?: Event }) => void
    readonly move: (step: ListStep, event?: Event) => void
    /** The key that a step leads to from the highlighted one. */
    readonly stepKey: (step: ListStep, how?: { readonly loop?: boolean }) => string | undefined
    readonly firstEnabled: () => ListEntry | undefined
    /** The entry that typing the character leads to. */
    readonly search: (character: string, currentKey: string | null) => ListEntry | undefined
    readonly typing: () => boolean
    readonly resetTyping: () => void
    /** Takes up an item part; `meta` is read whenever it is needed. */
    readonly register: (key: string, element: HTMLElement, meta: () => ItemMeta) => () => void
    readonly element: (key: string) => HTMLElement | undefined
    readonly labelOf: (key: string) => string | undefined
    readonly valueOf: (key: string) => unknown
    readonly remember: (key: string, label: string, value: unknown, keywords?: readonly string[]) => void
    readonly labelsVersion: () => number
    /** The keys that can be selected, in one group or in all. */
    readonly selectable: (group?: string) => readonly string[]
    readonly count: () => number
  }

/** The model of a list: its items from data and from parts, one of them highlighted, moved by keys and typing. */
export function createListNavigation<Item extends ListItem>(
  options: ListOptions<Item>,
  filtering: ListFiltering,
): ListNavigation<Item> {
  const items = createRenderedItems({
    onRegister: key => options.onRegister?.(key),
    onSettled: (added, removed) => {
      itemsCame(added)
      itemsWent(removed)
    },
    onMove: () => itemsMoved(),
  })
  const listEntries = createListEntries(options, filtering, items)
  const { entries, visibleData, dataItems, dataEntry } = listEntries
  const { highlight, itemsCame, itemsWent, itemsMoved } = createListHighlight(options, listEntries, items.get)
  const typeahead = createTypeahead()

  const listed = (key: string) => dataEntry(key) ?? items.get(key)
  const known = (key: string) => listed(key) ?? items.labels.get(key)
  const disabled = (entry: ListEntry) => entry.disabled || (options.blocked?.(entry) ?? false)
  const find = (key: string | null) => {
    if (key === null) return undefined
    const remembered = items.labels.get(key)
    return listed(key) ?? (remembered && { ...remembered, key, disabled: false, pinned: false })
  }
  const stepKey = (step: ListStep, { loop }: { readonly loop?: boolean } = {}) => {
    const isSingle = step === 1 || step === -1
    return stepEntry(entries(), options.store.get().highlighted, step, {
      loop: loop ?? (isSingle && (options.loop ?? false)),
      skipDisabled: options.skipDisabled ?? false,
    })?.key
  }

  return {
    ...createListListing(options, listEntries, items),
    entries,
    visibleData,
    dataItems,
    find,
    disabled,
    isItemDisabled: key => find(key)?.disabled ?? false,
    highlight,
    move: (step, event) => {
      const key = stepKey(step)
      if (key !== undefined) highlight(key, { event })
    },
    stepKey,
    firstEnabled: () => entries().find(entry => !entry.pinned && !disabled(entry)),
    search: (character, currentKey) => {
      const candidates = entries().filter(entry => !entry.pinned)
      const labels = candidates.map(entry => (disabled(entry) ? '' : entry.label))
      const current = candidates.findIndex(({ key }) => key === currentKey)
      return candidates[typeahead(character, labels, current)]
    },
    typing: typeahead.active,
    resetTyping: typeahead.reset,
    register: items.register,
    element: key => items.get(key)?.el,
    labelOf: key => known(key)?.label,
    valueOf: key => known(key)?.value,
    remember: items.labels.remember,
    labelsVersion: items.labels.version,
    selectable: group =>
      entries()
        .filter(entry => !entry.pinned && !entry.disabled)
        .filter(entry => group === undefined || (items.get(entry.key)?.group ?? entry.group) === group)
        .map(({ key }) => key),
    count: () => entries().filter(entry => !entry.pinned).length,
  }
}

/** A list that its query filters. */
export const createFilteredList = <Item extends ListItem>(options: ListOptions<Item>): ListNavigation<Item> =>
  createListNavigation(options, filterByQuery)
