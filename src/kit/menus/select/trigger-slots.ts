import { falseIfUnset, holdFlag } from '#kit/behaviours/batch-set.ts'
import { localeOf, readLocale } from '#kit/behaviours/locale.ts'
import { openAttrs } from '#kit/behaviours/state-attributes.ts'
import { fieldStateAttrs, isDisabled } from '#kit/collections/list-parts/field-state.ts'
import { formatValueLabels } from '#kit/collections/list-parts/value-labels.ts'
import { kind } from '#kit/core/declaring/declaration.ts'
import { directAttrs, liveAttrs } from '#kit/core/parts/live-attributes.ts'
import { onPartProps } from '#kit/core/parts/part.ts'
import { defineSelectSlot } from './define-select-slot.ts'
import type { SelectApi } from './select-api.ts'
import type { SelectState } from './select-state.ts'

const KEYS = ['ArrowDown', 'ArrowUp', 'Home', 'End', 'Enter', 'Space', 'typeahead']

export const labelSlot = defineSelectSlot({
  attrs: (state, { id }) => ({ id: `${id}-label`, ...fieldStateAttrs(state) }),
  press: ({ api }) => api.focus(),
  bind: (_, { store }) => holdFlag(store, 'labeled'),
})

export const triggerSlot = defineSelectSlot({
  props: {
    disabled: 'boolean',
    /** A field, or the page itself, names the trigger. */
    named: 'boolean',
  },
  role: 'combobox',
  focus: 'tab-stop',
  keys: ({ virtualFocus }) => (virtualFocus ? [...KEYS, 'PageDown', 'PageUp', 'ctrl+n', 'ctrl+p', 'Tab'] : KEYS),
  state: (state, { props, api }) => ({
    open: state.open,
    disabled: isDisabled(state) || props.disabled === true,
    readOnly: state.readOnly,
    required: state.required,
    placeholder: hasNoValue(api),
  }),
  attrs: (state, { id, props, api }) => {
    const disabled = isDisabled(state) || props.disabled === true
    const isLabelled = state.labeled ?? !props.named
    return {
      id: `${id}-trigger`,
      type: 'button',
      'aria-haspopup': 'listbox',
      'aria-expanded': String(state.open),
      'aria-controls': state.mounted ? `${id}-${state.listed ? 'list' : 'content'}` : null,
      'aria-labelledby': isLabelled ? `${id}-label` : null,
      'aria-readonly': state.readOnly ? 'true' : null,
      'aria-required': state.required ? 'true' : null,
      disabled: disabled ? '' : null,
      'data-placeholder': hasNoValue(api) ? '' : null,
      ...openAttrs(state.open),
      ...fieldStateAttrs(state),
      'data-disabled': disabled ? '' : null,
    }
  },
  live: liveAttrs(({ virtualFocus, searchable }: SelectState, { api }: { readonly api: SelectApi }) => ({
    'aria-activedescendant': virtualFocus && !searchable ? api.internal.activeDescendant() : null,
  })),
  // Whether a label part will come is known only after the first render.
  direct: directAttrs(['aria-labelledby']),
  on: {
    keydown: (event, { el, api }) => el && api.internal.onTriggerKeyDown(event, el),
    pointerdown: (event, { props, api }) => {
      if (!props.disabled) api.internal.pointerPress(event)
    },
    pointerenter: (_, { api }) => api.internal.prepare(),
    focusin: (_, { api }) => api.internal.prepare(),
  },
  press: ({ props, api }, event) => {
    if (!props.disabled) api.internal.triggerPress(event)
  },
  bind: (element, { api, store }) => {
    falseIfUnset(store, 'labeled')
    readLocale(element, pageLocale => store.set({ pageLocale }))
    const timer = setTimeout(api.internal.prepareIfNeeded)
    return () => clearTimeout(timer)
  },
})

export const valueSlot = defineSelectSlot({
  props: {
    placeholder: 'string',
    maxLabels: 'number',
    getMoreLabel: kind<(count: number) => string>('value'),
    /** The part writes its text itself, without rendering. */
    text: 'boolean',
  },
  state: (state, { props, api }) => {
    const labels = api.internal.selection.labels()
    return {
      value: state.value,
      label: formatValueLabels(labels, props, localeOf(state)),
      labels,
      placeholder: labels.length === 0,
    }
  },
  attrs: (_, { id, api }) => ({ id: `${id}-value`, 'data-placeholder': hasNoValue(api) ? '' : null }),
  bind: (element, part) => {
    if (!part.props.text) return undefined
    const write = () => {
      const state = part.store.get()
      const labels = part.api.internal.selection.labels()
      const text =
        labels.length > 0
          ? formatValueLabels(labels, part.props, localeOf(state))
          : (part.props.placeholder ?? state.placeholder ?? '')
      if (element.textContent !== text) element.textContent = text
    }
    write()
    const stops = [part.store.subscribe(write), onPartProps(part, write)]
    return () => stops.forEach(stop => stop())
  },
})

const hasNoValue = ({ internal }: SelectApi) => internal.selection.keys().length === 0
