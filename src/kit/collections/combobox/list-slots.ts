import { holdFlag } from '#kit/behaviours/batch-set.ts'
import { listNameAttrs } from '#kit/behaviours/field-name.ts'
import type { ListData } from '#kit/behaviours/list-data.ts'
import type { ItemMeta } from '#kit/behaviours/list-entry.ts'
import type { Attributes, AttrView } from '#kit/core/part.ts'
import { placementProps } from '#kit/overlays/popup/content-slots.ts'
import { popupContentAttrs } from '#kit/overlays/popup/popup-attributes.ts'
import { itemSelects, liveItem } from '../list-parts/item-selects.ts'
import { keepFocusOnPress } from '../list-parts/keep-focus-on-press.ts'
import { listItemProps, positionAttrs, registerSelectableItem } from '../list-parts/list-item.ts'
import type { ComboboxApi } from './combobox-api.ts'
import type { ComboboxState } from './combobox-state.ts'
import { defineComboboxSlot } from './define-combobox-slot.ts'

type View = Pick<AttrView<object, ComboboxApi>, 'api'>
type ItemView = AttrView<ItemMeta, ComboboxApi>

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
  'aria-multiselectable': state.multiple ? 'true' : null,
  'aria-busy': state.status === 'loading' ? 'true' : null,
  ...listNameAttrs(state, id),
})

/** Holds the field at the top of a sheet. */
export const headerSlot = defineComboboxSlot({
  present: ({ presentation, open }) => presentation === 'sheet' && open,
})

export const itemSlot = defineComboboxSlot({
  props: listItemProps,
  role: 'option',
  focus: 'active-descendant',
  selects: itemSelects,
  state: ({ highlighted }, { key, props, api }) => ({
    highlighted: highlighted === key,
    selected: api.internal.isSelected(key, props.value),
    disabled: api.internal.isItemDisabled(key, props.disabled),
    maxReached: api.internal.isBlocked(key, props.value),
  }),
  attrs: (_, { key, props, api }) => {
    const { isSelected, isItemDisabled, isBlocked, listbox } = api.internal
    const selected = isSelected(key, props.value)
    const disabled = isItemDisabled(key, props.disabled) || isBlocked(key, props.value)
    return {
      // A screen reader may put the focus there.
      tabindex: '-1',
      'aria-selected': String(selected),
      'aria-disabled': disabled ? 'true' : null,
      'data-selected': selected ? '' : null,
      'data-disabled': disabled ? '' : null,
      ...positionAttrs(props.index, () => listbox.entries().length),
    }
  },
  live: liveItem(({ highlighted }: ComboboxState, { key, props, api }: ItemView) => ({
    'data-highlighted': highlighted === key ? '' : null,
    hidden: api.internal.filterQuery() && !api.internal.listbox.matches(key, props) ? '' : null,
  })),
  on: { ...keepFocusOnPress, pointermove: (event, { key, api }) => api.internal.hover(key, event) },
  press: ({ key, api }, event) => api.internal.choose(key, event),
  bind: registerSelectableItem,
})
