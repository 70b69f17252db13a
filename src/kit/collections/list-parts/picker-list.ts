import { entryValue } from '#kit/behaviours/list-choices.ts'
import type { ListEntry } from '#kit/behaviours/list-entry.ts'
import { createFilteredList, type ListNavigation } from '#kit/behaviours/list-navigation.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { createLoadMore } from './load-more.ts'
import type { PickerContext } from './picker-state.ts'
import { createValueControl } from './value-control.ts'

type Setup = {
  readonly focus: () => 'real' | 'virtual'
  readonly filterQuery: () => string
  readonly showsEmptyItems: () => boolean
  /** Items that can be highlighted, but not chosen. */
  readonly blocked?: (entry: ListEntry) => boolean
  readonly onHighlight: (key: string | null) => void
}

/** The items of a picker, and which of them are selected. */
export function createPickerList(context: PickerContext, setup: Setup) {
  const { store } = context
  const { filterQuery } = setup
  const countMount = () => store.set({ mounts: store.get().mounts + 1 })
  const filter = () => context.options().filter ?? 'contains'
  const scrollRoot = () => context.element('content')

  const loadMore = createLoadMore({
    count: () => listbox.count(),
    status: () => store.get().status,
    onLoadMore: () => context.options().onLoadMore,
  })
  const listbox: ListNavigation = createFilteredList({
    store,
    skipDisabled: true,
    toKey: value => control.keyOf(value),
    get focus() {
      return setup.focus()
    },
    get active() {
      return store.get().open
    },
    get items() {
      return store.get().items
    },
    get emptyItems() {
      return store.get().emptyItems
    },
    get showEmpty() {
      return setup.showsEmptyItems()
    },
    get query() {
      return filterQuery()
    },
    get filter() {
      return filter()
    },
    get rank() {
      return typeof filter() === 'function'
    },
    get loop() {
      return context.options().loop ?? true
    },
    get container() {
      return scrollRoot()
    },
    blocked: setup.blocked,
    onHighlight: (key, index, event) => {
      setup.onHighlight(key)
      context.options().onHighlight?.(entryValue(listbox, key), { index, event })
    },
    onLastReached: loadMore.reached,
    onRegister: () => queueFlush(countMount),
  })
  const control = createValueControl(context, listbox)
  const { selection } = control

  return {
    listbox,
    control,
    loadMore,
    filter,
    filterQuery,
    scrollRoot,
    // These two are asked for every item that renders.
    isSelected: (key: string, value?: unknown) =>
      context.options().isItemEqualToValue
        ? selection.isSelected(key, listbox.valueOf(key) ?? value)
        : selection.isSelected(key),
    isItemDisabled: (key: string, disabled = false) =>
      disabled || (store.get().items !== undefined && listbox.isItemDisabled(key)),
  }
}
export type PickerList = ReturnType<typeof createPickerList>
