import { matchScore } from '#kit/behaviours/filter-items.ts'
import type { ListEntry } from '#kit/behaviours/list-entry.ts'
import { createFilteredList } from '#kit/behaviours/list-navigation.ts'
import { keepListing } from '#kit/collections/list-parts/keep-listing.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { keyOfValue } from '#kit/core/state/key-of-value.ts'
import type { TriggerLevel } from './trigger-levels.ts'
import type { TriggerMenuContext } from './trigger-menu-state.ts'
import type { TriggerRule, TriggerSource } from './trigger-rule.ts'

type Setup = {
  readonly level: () => TriggerLevel | undefined
  readonly source: () => TriggerSource | undefined
  readonly rules: () => readonly TriggerRule[]
  readonly popupElement: () => HTMLElement | undefined
}

/** The suggestions, filtered by what is typed after the trigger unless a function has done that. */
export function createTriggerList(context: TriggerMenuContext, { level, source, rules, popupElement }: Setup) {
  const { store } = context
  const countMount = () => store.set({ mounts: store.get().mounts + 1 })
  /** What the list stays filtered by while it disappears. */
  let held: string | undefined
  const filterQuery = () => held ?? (typeof source() === 'function' ? '' : store.get().query)

  const listbox = createFilteredList({
    store,
    focus: 'virtual',
    toKey: keyOfValue,
    get active() {
      return store.get().open
    },
    get items() {
      return store.get().items
    },
    get query() {
      return filterQuery()
    },
    get filter() {
      return rules()[level()?.rule ?? -1]?.filter ?? 'contains'
    },
    get loop() {
      return context.options().loop ?? true
    },
    get container() {
      return popupElement() ?? context.element('content')
    },
    onRegister: () => queueFlush(countMount),
  })
  keepListing(store, listbox, { entry: () => '', selectedKeys: () => [], inputs: () => [] })

  return {
    listbox,
    filterQuery,
    holdFilter: () => {
      held = filterQuery()
    },
    releaseFilter: () => {
      held = undefined
    },
    /** Highlights the first suggestion that can be chosen, unless the person has moved on to another. */
    highlightFirst: () => {
      const { highlighted, navigated, loading, query } = store.get()
      // Suggestions for an earlier query stay until the new ones come. Enter must not take one that isn't meant.
      const mayBeMeant = (entry: ListEntry) => loading !== 'loading' || matchScore(entry, query, 'contains') > 0
      const entries = listbox.entries().filter(mayBeMeant)
      const isListed = entries.some(({ key }) => key === highlighted)
      if (isListed && navigated) return
      const isAutomatic = context.options().autoHighlight !== false
      const first = isAutomatic ? (entries.find(entry => !entry.disabled) ?? entries[0]) : undefined
      const wanted = first?.key ?? (isListed ? highlighted : null)
      if (wanted !== highlighted) listbox.highlight(wanted)
    },
  }
}
export type TriggerList = ReturnType<typeof createTriggerList>
