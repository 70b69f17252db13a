import { arrowSlot } from '#kit/collections/list-parts/arrow-slot.ts'
import { formInputSlot, formRootSlot, valueInputSlot } from '#kit/collections/list-parts/form-slots.ts'
import { groupLabelSlot, groupSlot, separatorSlot } from '#kit/collections/list-parts/group-slots.ts'
import { itemIndicatorSlot } from '#kit/collections/list-parts/item-indicator-slot.ts'
import { indicatorSelects } from '#kit/collections/list-parts/item-selects.ts'
import { itemTextSlot } from '#kit/collections/list-parts/item-text-slot.ts'
import { emptySlot, statusSlot } from '#kit/collections/list-parts/status-slots.ts'
import { defineComponent } from '#kit/core/define-component.ts'
import { partSelects } from '#kit/core/selections.ts'
import { viewportSlot } from '#kit/overlays/popup/content-slots.ts'
import { contentSlot, inputSlot, itemSlot, listSlot, scrollArrowSlot } from './content-slots.ts'
import { createSelectApi } from './select-api.ts'
import { selectOptions, startSelect, syncSelect } from './select-state.ts'
import { clearSlot, labelSlot, triggerSlot, valueSlot } from './trigger-slots.ts'

/** A button that shows what is selected, and opens the list to select from. */
export const select = defineComponent({
  name: 'select',
  options: selectOptions,
  state: startSelect,
  sync: syncSelect,
  live: ['highlighted', 'labels'],
  api: createSelectApi,
  slots: define => ({
    root: define(formRootSlot({ focusOnSelfClick: true })),
    label: labelSlot,
    trigger: triggerSlot,
    value: valueSlot,
    clear: clearSlot,
    content: contentSlot,
    viewport: define(viewportSlot),
    list: listSlot,
    input: inputSlot,
    item: itemSlot,
    'item-text': define({ ...itemTextSlot, selects: partSelects({ highlighted: [], listing: [], value: [] }) }),
    'item-indicator': define({ ...itemIndicatorSlot, selects: indicatorSelects }),
    group: define(groupSlot),
    'group-label': define(groupLabelSlot),
    separator: define(separatorSlot),
    empty: define(emptySlot),
    status: define(statusSlot),
    arrow: define(arrowSlot),
    'scroll-up-arrow': scrollArrowSlot(-1),
    'scroll-down-arrow': scrollArrowSlot(1),
    'form-input': define(formInputSlot),
    'value-input': define(valueInputSlot),
  }),
  agent: { actions: ['setOpen', 'setValue', 'clear', 'setQuery'], closed: true },
  controlled: ['open', 'value', 'query'],
})
