import { formRootSlot } from '#kit/collections/list-parts/form-slots.ts'
import { itemIndicatorSlot } from '#kit/collections/list-parts/item-indicator-slot.ts'
import { indicatorSelects } from '#kit/collections/list-parts/item-selects.ts'
import { itemTextSlot } from '#kit/collections/list-parts/item-text-slot.ts'
import { clearSlot, pickerSlots } from '#kit/collections/list-parts/picker-slots.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import { contentSlot, inputSlot, itemSlot, listSlot, scrollArrowSlot } from './content-slots.ts'
import { createSelectApi } from './select-api.ts'
import { selectOptions, startSelect, syncSelect } from './select-state.ts'
import { labelSlot, triggerSlot, valueSlot } from './trigger-slots.ts'

/** A button that shows what is selected, and opens the list to select from. */
export const select = defineComponent({
  name: 'select',
  options: selectOptions,
  state: startSelect,
  sync: syncSelect,
  live: ['highlighted', 'labels'],
  api: createSelectApi,
  slots: define => ({
    ...pickerSlots,
    root: define(formRootSlot({ focusOnSelfClick: true })),
    label: labelSlot,
    trigger: triggerSlot,
    value: valueSlot,
    clear: define(clearSlot),
    content: contentSlot,
    list: listSlot,
    input: inputSlot,
    item: itemSlot,
    'item-text': define({ ...itemTextSlot, selects: partSelects({ highlighted: [], listing: [], value: [] }) }),
    'item-indicator': define({ ...itemIndicatorSlot, selects: indicatorSelects }),
    'scroll-up-arrow': scrollArrowSlot(-1),
    'scroll-down-arrow': scrollArrowSlot(1),
  }),
  agent: { actions: ['setOpen', 'setValue', 'clear', 'setQuery'], closed: true },
  controlled: ['open', 'value', 'query'],
})
