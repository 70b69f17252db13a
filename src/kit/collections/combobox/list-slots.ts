import { holdFlag } from '#kit/behaviours/batch-set.ts'
import { listNameAttrs } from '#kit/behaviours/field-name.ts'
import type { ListData } from '#kit/behaviours/list-data.ts'
import type { Attributes, AttrView } from '#kit/core/part.ts'
import { placementProps } from '#kit/overlays/popup/content-slots.ts'
import { popupContentAttrs } from '#kit/overlays/popup/popup-attributes.ts'
import { keepFocusOnPress } from '../list-parts/keep-focus-on-press.ts'
import { listStateAttrs, pickerItemAttrs, pickerItemSlot } from '../list-parts/picker-slots.ts'
import type { ComboboxApi } from './combobox-api.ts'
import type { ComboboxState } from './combobox-state.ts'
import { defineComboboxSlot } from './define-combobox-slot.ts'

type View = Pick<AttrView<object, ComboboxApi>, 'api'>

const NO_ITEMS: ListData = []

export const contentSlot = defineComboboxSlot({
  props: { ...placementProps, keepMounted: 'boolean' },
  present: ({ mounted, prepared }, { props }) => mounted || prepared || props.keepMounted === true,
  role: ({ listed }) => (listed ? 'presentation' : 'listbox'),
  roles: ['listbox'],
  keys: ['ArrowDown', 'ArrowUp', 'PageDown', 'PageUp', 'Home', 'End', 'Enter', 'Space', 'typeahead'],
  state: (state, view) => ({ open: state.open, presentation: state.presentation, ...listState(state, view) }),
  attrs: (state, { id }) => ({
    ...popupContentAttrs(state, id),
    'data-presentation': state.presentation,
    ...(state.listed ? {} : listAttrs(state, id)),
  }),
  on: { ...keepFocusOnPress, keydown: (event, { api }) => api.internal.onListKeyDown(event) },
  bind: (element, part) => part.api.internal.bindContent(element, part),
})

export const listSlot = defineComboboxSlot({
  role: 'listbox',
  keys: { none: "The field's input handles them, or the content around the list once focus is in it." },
  state: (state, view) => listState(state, view),
  attrs: (state, { id }) => ({ id: `${id}-list`, ...listAttrs(state, id) }),
  bind: (_, { store }) => holdFlag(store, 'listed'),
})

const listState = ({ multiple, status }: ComboboxState, { api }: View) => ({
  multiple,
  status,
  items: api.internal.listbox.visibleData()?.list ?? NO_ITEMS,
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
