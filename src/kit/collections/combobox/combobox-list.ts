import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { keepListing } from '../list-parts/keep-listing.ts'
import { createPickerList } from '../list-parts/picker-list.ts'
import { showHighlight } from '../list-parts/show-highlight.ts'
import { type comboboxOptions, type ComboboxState, filterQueryOf } from './combobox-state.ts'

export type ComboboxContext = ComponentContext<typeof comboboxOptions, ComboboxState>
type Setup = {
  readonly showsEmptyItems: () => boolean
  readonly onHighlight: (key: string | null) => void
}

/** The options of a combobox, and which of them can still be selected. */
export function createComboboxList(context: ComboboxContext, { showsEmptyItems, onHighlight }: Setup) {
  const { store } = context
  const list = createPickerList(context, {
    focus: () => (store.get().focusInList ? 'real' : 'virtual'),
    filterQuery: () => filterQueryOf(store.get()),
    showsEmptyItems,
    blocked: ({ key, value, pinned }) => !pinned && isBlocked(key, value),
    onHighlight,
  })
  const { selection } = list.control
  context.onDestroy(showHighlight({ ...list, store }))

  const isFull = () => {
    const { multiple, maxSelected } = store.get()
    return multiple && maxSelected !== undefined && selection.keys().length >= maxSelected
  }
  /** A full selection only lets go of values. */
  const isBlocked = (key: string, value?: unknown) => isFull() && !list.isSelected(key, value)

  keepListing(store, list.listbox, {
    entry: (key, value) => (selection.isSelected(key, value) ? 's' : isFull() ? 'f' : ''),
    selectedKeys: () => (context.options().isItemEqualToValue || isFull() ? undefined : selection.keys()),
    inputs: () => [store.get().value, store.get().multiple, store.get().maxSelected],
  })
  return { ...list, isFull, isBlocked }
}
export type ComboboxList = ReturnType<typeof createComboboxList>
