import type { ListData } from '#kit/behaviours/list-data.ts'
import type { ItemMeta } from '#kit/behaviours/list-entry.ts'
import type { SlotSpec } from '#kit/core/declaring/declaration.ts'
import type { Attributes, AttrView } from '#kit/core/parts/part.ts'
import { viewportSlot } from '#kit/overlays/popup/content-slots.ts'
import type { PopupApi } from '#kit/overlays/popup/create-popup.ts'
import { popupContentAttrs } from '#kit/overlays/popup/popup-attributes.ts'
import { arrowSlot } from './arrow-slot.ts'
import { isDisabled, isLocked } from './field-state.ts'
import { formInputSlot, valueInputSlot } from './form-slots.ts'
import { groupLabelSlot, groupSlot, separatorSlot } from './group-slots.ts'
import { itemSelects, liveItem } from './item-selects.ts'
import { listItemProps, positionAttrs, registerSelectableItem } from './list-item.ts'
import type { PickerInternal } from './picker-internal.ts'
import type { PickerState } from './picker-state.ts'
import { emptySlot, statusSlot } from './status-slots.ts'

type PickerApi = {
  readonly internal: PickerInternal & {
    readonly choose: (key: string, event: Event) => void
    readonly clearPress: (event: Event) => void
    /** What the person sees and uses. */
    readonly controlElement: () => HTMLElement | undefined
  }
}
type ItemView = AttrView<ItemMeta, PickerApi>

/** The parts that are the same in every picker. */
export const pickerSlots = {
  viewport: viewportSlot,
  group: groupSlot,
  'group-label': groupLabelSlot,
  separator: separatorSlot,
  empty: emptySlot,
  status: statusSlot,
  arrow: arrowSlot,
  'form-input': formInputSlot,
  'value-input': valueInputSlot,
} satisfies { readonly [slot: string]: SlotSpec<PickerState, PickerApi & PopupApi> }

/** The elements of the parts that every picker has. */
export const pickerTags = {
  value: 'span',
  clear: 'button',
  trigger: 'button',
  input: 'input',
  content: 'div',
  viewport: 'div',
  list: 'div',
  item: 'div',
  'item-text': 'span',
  'item-indicator': 'span',
  group: 'div',
  'group-label': 'div',
  separator: 'div',
  empty: 'div',
  status: 'div',
  arrow: 'div',
} as const

/** What the page gets of the list. */
export const listState = ({ multiple, status }: PickerState, { api }: Pick<AttrView<object, PickerApi>, 'api'>) => ({
  multiple,
  status,
  items: api.internal.listbox.visibleData()?.list ?? NO_ITEMS,
})
const NO_ITEMS: ListData = []

/** What screen readers should know of the list. */
export const listStateAttrs = ({ multiple, status }: PickerState): Attributes => ({
  'aria-multiselectable': multiple ? 'true' : null,
  'aria-busy': status === 'loading' ? 'true' : null,
})

export const pickerContentSlot = {
  present: ({ mounted, prepared }, { props }) => mounted || prepared || props.keepMounted === true,
  roles: ['listbox'],
  state: (state, view) => ({ open: state.open, presentation: state.presentation, ...listState(state, view) }),
  attrs: (state, { id }) => ({ ...popupContentAttrs(state, id), 'data-presentation': state.presentation }),
} satisfies SlotSpec<PickerState, PickerApi>

export const pickerItemSlot = {
  props: listItemProps,
  role: 'option',
  selects: itemSelects,
  state: ({ highlighted }, { key, props, api }) => ({
    highlighted: highlighted === key,
    selected: api.internal.isSelected(key, props.value),
    disabled: api.internal.isItemDisabled(key, props.disabled),
  }),
  live: liveItem(({ highlighted }: PickerState, { key, props, api }: ItemView) => ({
    'data-highlighted': highlighted === key ? '' : null,
    hidden: api.internal.filterQuery() && !api.internal.listbox.matches(key, props) ? '' : null,
  })),
  press: ({ key, api }, event) => api.internal.choose(key, event),
  bind: registerSelectableItem,
} satisfies SlotSpec<PickerState, PickerApi, typeof listItemProps>

export function pickerItemAttrs({ key, props, api }: ItemView, disabled: boolean): Attributes {
  const { isSelected, listbox } = api.internal
  const selected = isSelected(key, props.value)
  return {
    // A screen reader may put the focus there.
    tabindex: '-1',
    'aria-selected': String(selected),
    'aria-disabled': disabled ? 'true' : null,
    'data-selected': selected ? '' : null,
    'data-disabled': disabled ? '' : null,
    ...positionAttrs(props.index, () => listbox.entries().length),
  }
}

const clearProps = { keepMounted: 'boolean' } as const

/** The button that takes the value away. */
export const clearSlot = {
  props: clearProps,
  present: (state, { props, api }) =>
    props.keepMounted === true || (!isLocked(state) && api.internal.selection.keys().length > 0),
  state: state => ({ disabled: isLocked(state) }),
  attrs: state => ({
    type: 'button',
    disabled: isDisabled(state) ? '' : null,
    'data-disabled': isLocked(state) ? '' : null,
  }),
  press: ({ api }, event) => api.internal.clearPress(event),
} satisfies SlotSpec<PickerState, PickerApi, typeof clearProps>
