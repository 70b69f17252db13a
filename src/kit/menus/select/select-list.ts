import { createFilteredList, type ListNavigation } from '#kit/behaviours/list-navigation.ts'
import { entryValue } from '#kit/behaviours/list-choices.ts'
import { keepListing } from '#kit/collections/list-parts/keep-listing.ts'
import { createLoadMore } from '#kit/collections/list-parts/load-more.ts'
import { createValueControl, type ValueControl } from '#kit/collections/list-parts/value-control.ts'
import type { ComponentContext } from '#kit/core/declaration.ts'
import type { Store } from '#kit/core/store.ts'
import type { SelectSearch } from './select-search.ts'
import { hasVirtualFocus, type selectOptions, type SelectState } from './select-state.ts'

export type SelectList = {
  readonly store: Store<SelectState>
  readonly listbox: ListNavigation
  readonly control: ValueControl
}

/** The items of a select, and which of them are selected. */
export function createSelectList(
  context: ComponentContext<typeof selectOptions, SelectState>,
  search: SelectSearch,
  popupElement: () => HTMLElement | undefined,
) {
  const { store } = context
  let timer: ReturnType<typeof setTimeout> | undefined
  const countMount = () => {
    timer = undefined
    store.set({ mounts: store.get().mounts + 1 })
  }
  context.onDestroy(() => clearTimeout(timer))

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
      return hasVirtualFocus(store.get()) ? 'virtual' : 'real'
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
      return search.isBlank()
    },
    get query() {
      return search.filterQuery()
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
      return context.element('list') ?? popupElement()
    },
    get scrollRoot() {
      return popupElement()
    },
    onHighlight: (key, index, event) => {
      search.highlighted(key)
      context.options().onHighlight?.(entryValue(listbox, key), { index, event })
    },
    onLastReached: loadMore.reached,
    onRegister: () => {
      timer ??= setTimeout(countMount)
    },
  })
  const control = createValueControl(context, listbox)
  const { selection } = control
  // These are asked for every item that renders.
  const isSelected = (key: string, value?: unknown) =>
    context.options().isItemEqualToValue
      ? selection.isSelected(key, listbox.valueOf(key) ?? value)
      : selection.isSelected(key)
  const isItemDisabled = (key: string, disabled = false) =>
    disabled || (store.get().items !== undefined && listbox.isItemDisabled(key))

  keepListing(store, listbox, {
    entry: (key, value) => (selection.isSelected(key, value) ? 's' : ''),
    selectedKeys: () => (context.options().isItemEqualToValue ? undefined : selection.keys()),
    inputs: () => [store.get().value, store.get().multiple],
  })
  return { store, listbox, control, loadMore, isSelected, isItemDisabled }
}
