import { keepListing } from '#kit/collections/list-parts/keep-listing.ts'
import { createPickerList } from '#kit/collections/list-parts/picker-list.ts'
import type { SelectSearch } from './select-search.ts'
import { hasVirtualFocus, type SelectContext } from './select-state.ts'

/** The items of a select, filtered by its search field if it has one. */
export function createSelectList(context: SelectContext, search: SelectSearch) {
  const { store } = context
  const list = createPickerList(context, {
    focus: () => (hasVirtualFocus(store.get()) ? 'virtual' : 'real'),
    filterQuery: search.filterQuery,
    showsEmptyItems: search.isBlank,
    onHighlight: search.highlighted,
  })
  const { selection } = list.control
  keepListing(store, list.listbox, {
    entry: (key, value) => (selection.isSelected(key, value) ? 's' : ''),
    selectedKeys: () => (context.options().isItemEqualToValue ? undefined : selection.keys()),
    inputs: () => [store.get().value, store.get().multiple],
  })
  return { ...list, store }
}
export type SelectList = ReturnType<typeof createSelectList>
