import { checkedAttrs } from '#kit/behaviours/state-attributes.ts'
import { fieldStateAttrs, isDisabled } from '#kit/collections/list-parts/field-state.ts'
import { bridgeNativeCheckbox, visuallyHiddenStyle } from '#kit/core/input/form-bridges.ts'
import { implicitSubmit } from '#kit/core/input/form-events.ts'
import type { Attributes, PartView } from '#kit/core/parts/part.ts'
import type { CheckedApi, CheckedState } from './checked-api.ts'

type Checkable = CheckedState<'indeterminate'>
type View = PartView<object, Pick<CheckedApi, 'toggle' | 'focus' | 'form' | 'internal'>, Checkable>

export const checkableState = (state: Checkable) => ({
  checked: state.checked === true,
  disabled: isDisabled(state),
  readOnly: state.readOnly,
  required: state.required,
})

export const checkableAttrs = (state: Checkable): Attributes => ({
  ...checkedAttrs(state.checked),
  ...fieldStateAttrs(state),
})

const root = {
  focus: 'tab-stop',
  attrs: (state: Checkable): Attributes => ({
    type: 'button',
    'aria-checked': state.checked === 'indeterminate' ? 'mixed' : String(state.checked),
    'aria-readonly': state.readOnly ? 'true' : null,
    'aria-required': state.required ? 'true' : null,
    'aria-disabled': isDisabled(state) ? 'true' : null,
    disabled: state.disabled ? '' : null,
    tabindex: isDisabled(state) ? null : '0',
    ...checkableAttrs(state),
  }),
  press: ({ api }: View, event: Event) => {
    event.preventDefault()
    api.toggle({ reason: 'press', event })
  },
  on: {
    keydown: (event: KeyboardEvent, { el, api }: View) => {
      if (event.key === 'Enter') {
        event.preventDefault()
        const form = api.form()
        if (form && !event.repeat) implicitSubmit(form)
      } else if (event.key === ' ' && el?.localName !== 'button') event.preventDefault()
    },
    keyup: (event: KeyboardEvent, { el, api }: View) => {
      if (event.key === ' ' && el?.localName !== 'button') api.toggle({ reason: 'press', event })
    },
  },
} as const

const input = {
  attrs: (state: Checkable): Attributes => ({
    type: 'checkbox',
    name: state.name,
    value: state.value,
    form: state.form,
    checked: state.initial === true ? '' : null,
    required: state.required ? '' : null,
    disabled: state.disabled ? '' : null,
    'aria-hidden': 'true',
    tabindex: '-1',
    style: visuallyHiddenStyle,
  }),
  bind: (element: HTMLElement, { api, store }: Pick<View, 'api' | 'store'>) =>
    element instanceof HTMLInputElement
      ? bridgeNativeCheckbox(element, {
          checked: () => store.get().checked === true,
          indeterminate: () => store.get().checked === 'indeterminate',
          subscribe: listener => store.subscribe(listener),
          control: api.internal.root,
          focus: api.focus,
          activate: event => api.toggle({ reason: 'press', event }),
          reset: api.internal.reset,
          disabled: formDisabled => store.set({ formDisabled }),
        })
      : undefined,
}

/** What the person presses, and the hidden checkbox that stands for it in forms. */
export const checkableSlots = { root, input }
