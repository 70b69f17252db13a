import { entryValue } from '#kit/behaviours/list-choices.ts'
import { createFilteredList, type ListNavigation } from '#kit/behaviours/list-navigation.ts'
import type { ComponentContext } from '#kit/core/declaration.ts'
import { queueFlush } from '#kit/core/flush-queue.ts'
import { keyOfValue } from '#kit/core/key-of-value.ts'
import { keepListing } from '../list-parts/keep-listing.ts'
import { createLoadMore } from '../list-parts/load-more.ts'
import { showHighlight } from '../list-parts/show-highlight.ts'
import { createValueControl } from '../list-parts/value-control.ts'
import { type comboboxOptions, type ComboboxState, filterQueryOf } from './combobox-state.ts'

export type ComboboxContext = ComponentContext<typeof comboboxOptions, ComboboxState>
type Setup = {
  readonly showsEmptyItems: () => boolean
  readonly popupElement: () => HTMLElement | undefined
  readonly onHighlight: (key: string | null) => void
}

/** The options of a combobox, and which of them are selected. */
export function createComboboxList(context: ComboboxContext, { showsEmptyItems, popupElement, onHighlight }: Setup) {
  const { store } = context
  const countMount = () => store.set({ mounts: store.get().mounts + 1 })
  const scrollRoot = () => popupElement() ?? context.element('content')
  const filterQuery = () => filterQueryOf(store.get())

  const loadMore = createLoadMore({
    count: () => listbox.count(),
    status: () => store.get().status,
    onLoadMore: () => context.options().onLoadMore,
  })
  const listbox: ListNavigation = createFilteredList({
    store,
    skipDisabled: true,
    toKey: value => keyOfValue(value, context.options().itemToValue),
    get focus() {
      return store.get().focusInList ? 'real' : 'virtual'
    },
    get active() {
      return store.get().open
    },
    get items() {
      return store.get().items
    },
    get emptyItems() {
      return context.options().emptyItems
    },
    get showEmpty() {
      return showsEmptyItems()
    },
    get query() {
      return filterQuery()
    },
    get filter() {
      return context.options().filter ?? 'contains'
    },
    get rank() {
      return typeof context.options().filter === 'function'
    },
    get loop() {
      return context.options().loop ?? true
    },
    get container() {
      return context.element('list') ?? context.element('content')
    },
    get scrollRoot() {
      return scrollRoot()
    },
    blocked: ({ key, value, pinned }) => !pinned && isBlocked(key, value),
    onHighlight: (key, index, event) => {
      onHighlight(key)
      context.options().onHighlight?.(entryValue(listbox, key), { index, event })
    },
    onLastReached: loadMore.reached,
    onRegister: () => queueFlush(countMount),
  })
  const control = createValueControl(context, listbox)
  const { selection } = control
  context.onDestroy(showHighlight({ store, listbox, filterQuery, scrollRoot }))

  // These are asked for every item that renders.
  const isSelected = (key: string, value?: unknown) =>
    context.options().isItemEqualToValue
      ? selection.isSelected(key, listbox.valueOf(key) ?? value)
      : selection.isSelected(key)
  const isItemDisabled = (key: string, disabled = false) =>
    disabled || (store.get().items !== undefined && listbox.isItemDisabled(key))
  const isFull = () => {
    const { multiple, maxSelected } = store.get()
    return multiple && maxSelected !== undefined && selection.keys().length >= maxSelected
  }
  /** A full selection only lets go of values. */
  const isBlocked = (key: string, value?: unknown) => isFull() && !isSelected(key, value)

  keepListing(store, listbox, {
    entry: (key, value) => (selection.isSelected(key, value) ? 's' : isFull() ? 'f' : ''),
    selectedKeys: () => (context.options().isItemEqualToValue || isFull() ? undefined : selection.keys()),
    inputs: () => [store.get().value, store.get().multiple, store.get().maxSelected],
  })
  return { listbox, control, loadMore, filterQuery, isSelected, isItemDisabled, isFull, isBlocked }
}
export type ComboboxList = ReturnType<typeof createComboboxList>
