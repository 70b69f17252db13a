import { holdFlag } from '#kit/behaviours/batch-set.ts'
import { localeOf, readLocale } from '#kit/behaviours/locale.ts'
import { openerOf } from '#kit/behaviours/opener.ts'
import { openAttrs } from '#kit/behaviours/state-attributes.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import { fieldStateAttrs, isDisabled, isLocked } from '../list-parts/field-state.ts'
import { keepFocusOnPress } from '../list-parts/keep-focus-on-press.ts'
import { clearSlot as pickerClearSlot } from '../list-parts/picker-slots.ts'
import { queryFieldSlot } from '../list-parts/query-field-slot.ts'
import { formatValueLabels } from '../list-parts/value-labels.ts'
import { bindComboboxInput, isLabelClick } from './bind-combobox-input.ts'
import type { ComboboxState } from './combobox-state.ts'
import { defineComboboxSlot } from './define-combobox-slot.ts'

const KEYS = ['ArrowDown', 'ArrowUp', 'PageDown', 'PageUp', 'ctrl+n', 'ctrl+p', 'Enter', 'Tab']

export const labelSlot = defineComboboxSlot({
  attrs: (state, { id }) => ({ id: `${id}-label`, for: `${id}-input`, ...fieldStateAttrs(state) }),
  // An open list would close with the focus.
  on: keepFocusOnPress,
  press: ({ el, api }) => {
    // The browser does the same for its own labels.
    if (!(el instanceof HTMLLabelElement && el.control)) api.focus()
  },
  bind: (_, { store }) => holdFlag(store, 'labeled'),
})

export const inputSlot = defineComboboxSlot({
  ...queryFieldSlot,
  keys: ({ multiple }) => (multiple ? [...KEYS, 'Backspace'] : KEYS),
  state: state => ({
    open: state.open,
    disabled: isDisabled(state),
    readOnly: state.readOnly,
    required: state.required,
  }),
  attrs: (state, view) => ({
    ...queryFieldSlot.attrs(state, view),
    ...popupAttrs(state, view.id),
    'aria-labelledby': state.labeled ? `${view.id}-label` : null,
    'aria-required': state.required ? 'true' : null,
    readonly: state.readOnly ? '' : null,
    disabled: isDisabled(state) ? '' : null,
  }),
  on: {
    ...queryFieldSlot.on,
    keydown: (event, { el, api }) => {
      if (el instanceof HTMLInputElement) api.internal.onInputKeyDown(event, el)
    },
    focusout: (event, { api }) => api.internal.blurred(event),
  },
  press: ({ el, api, store }, event) => {
    if (!el || store.get().open || isLabelClick(el)) return
    api.internal.show({ by: openerOf(event), reason: 'trigger-press', event })
  },
  bind: (element, part) => (element instanceof HTMLInputElement ? bindComboboxInput(element, part) : undefined),
})

export const triggerSlot = defineComboboxSlot({
  attrs: (state, { id }) => ({
    type: 'button',
    // The keys of the field open the list as well.
    tabindex: state.inlineInput ? '-1' : null,
    ...popupAttrs(state, id),
    disabled: isDisabled(state) ? '' : null,
  }),
  on: { ...keepFocusOnPress, keydown: (event, { api }) => api.internal.onTriggerKeyDown(event) },
  press: ({ api }, event) => api.internal.triggerPress(event),
  bind: (element, { store }) => readLocale(element, pageLocale => store.set({ pageLocale })),
})

/** What ties the field and its button to the list. */
const popupAttrs = (state: ComboboxState, id: string) => ({
  'aria-expanded': String(state.open),
  'aria-controls': state.mounted ? `${id}-${state.listed ? 'list' : 'content'}` : null,
  ...openAttrs(state.open),
  ...fieldStateAttrs(state),
})

export const clearSlot = defineComboboxSlot({
  ...pickerClearSlot,
  // Text that is no value can be cleared as well.
  present: (state, view) => pickerClearSlot.present(state, view) || (!isLocked(state) && state.query !== ''),
  on: keepFocusOnPress,
})

/** The labels of what is selected. */
export const valueSlot = defineComboboxSlot({
  props: { maxLabels: 'number', getMoreLabel: kind<(count: number) => string>('value') },
  state: (state, { props, api }) => {
    const labels = api.internal.selection.labels()
    return { value: state.value, labels, label: formatValueLabels(labels, props, localeOf(state)) }
  },
})
