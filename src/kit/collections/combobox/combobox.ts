import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { formRootSlot } from '../list-parts/form-slots.ts'
import { itemIndicatorSlot } from '../list-parts/item-indicator-slot.ts'
import { itemTextSlot } from '../list-parts/item-text-slot.ts'
import { pickerSlots } from '../list-parts/picker-slots.ts'
import { createComboboxApi } from './combobox-api.ts'
import { comboboxOptions, startCombobox, syncCombobox } from './combobox-state.ts'
import { clearSlot, inputSlot, labelSlot, triggerSlot, valueSlot } from './field-slots.ts'
import { contentSlot, headerSlot, itemSlot, listSlot } from './list-slots.ts'

/** A text field with a list: typing filters that, and what is chosen there becomes the value. */
export const combobox = defineComponent({
  name: 'combobox',
  options: comboboxOptions,
  state: startCombobox,
  sync: syncCombobox,
  live: ['highlighted', 'labels'],
  api: createComboboxApi,
  slots: define => ({
    ...pickerSlots,
    root: define(formRootSlot({ focusOnSelfClick: false })),
    label: labelSlot,
    input: inputSlot,
    trigger: triggerSlot,
    clear: clearSlot,
    value: valueSlot,
    content: contentSlot,
    header: headerSlot,
    list: listSlot,
    item: itemSlot,
    'item-text': define(itemTextSlot),
    'item-indicator': define(itemIndicatorSlot),
  }),
  agent: { actions: ['setOpen', 'setValue', 'clear', 'setQuery'], closed: true },
  controlled: ['open', 'value', 'query'],
})
