import { holdFlag } from '#kit/behaviours/batch-set.ts'
import { listNameAttrs } from '#kit/behaviours/field-name.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import { placementProps } from '#kit/overlays/popup/content-slots.ts'
import { keepFocusOnPress } from '../list-parts/keep-focus-on-press.ts'
import {
  listState,
  listStateAttrs,
  pickerContentSlot,
  pickerItemAttrs,
  pickerItemSlot,
} from '../list-parts/picker-slots.ts'
import type { ComboboxState } from './combobox-state.ts'
import { defineComboboxSlot } from './define-combobox-slot.ts'

export const contentSlot = defineComboboxSlot({
  ...pickerContentSlot,
  props: { ...placementProps, keepMounted: 'boolean' },
  role: ({ listed }) => (listed ? 'presentation' : 'listbox'),
  keys: ['ArrowDown', 'ArrowUp', 'PageDown', 'PageUp', 'Home', 'End', 'Enter', 'Space', 'typeahead'],
  attrs: (state, view) => ({
    ...pickerContentSlot.attrs(state, view),
    ...(state.listed ? {} : listAttrs(state, view.id)),
  }),
  on: { ...keepFocusOnPress, keydown: (event, { api }) => api.internal.onListKeyDown(event) },
  bind: (element, part) => part.api.internal.bindContent(element, part),
})

export const listSlot = defineComboboxSlot({
  role: 'listbox',
  keys: { none: "The field's input handles them, or the content around the list once focus is in it." },
  state: listState,
  attrs: (state, { id }) => ({ id: `${id}-list`, ...listAttrs(state, id) }),
  bind: (_, { store }) => holdFlag(store, 'listed'),
})

const listAttrs = (state: ComboboxState, id: string): Attributes => ({
  ...listStateAttrs(state),
  ...listNameAttrs(state, id),
})

/** Holds the field at the top of a sheet. */
export const headerSlot = defineComboboxSlot({
  present: ({ presentation, open }) => presentation === 'sheet' && open,
})

export const itemSlot = defineComboboxSlot({
  ...pickerItemSlot,
  focus: 'active-descendant',
  state: (state, view) => ({
    ...pickerItemSlot.state(state, view),
    maxReached: view.api.internal.isBlocked(view.key, view.props.value),
  }),
  attrs: (_, view) => {
    const { isItemDisabled, isBlocked } = view.api.internal
    const { key, props } = view
    return pickerItemAttrs(view, isItemDisabled(key, props.disabled) || isBlocked(key, props.value))
  },
  on: { ...keepFocusOnPress, pointermove: (event, { key, api }) => api.internal.hover(key, event) },
})
