import { checkedAttrs } from '#kit/behaviours/state-attributes.ts'
import { fieldStateAttrs, isDisabled } from '#kit/collections/list-parts/field-state.ts'
import type { DefineSlot } from '#kit/core/declaring/declaration.ts'
import { bridgeNativeCheckbox, visuallyHiddenStyle } from '#kit/core/input/form-bridges.ts'
import type { Attributes, AttrView } from '#kit/core/parts/part.ts'
import type { RadioApi } from './radio-api.ts'
import { bindRadioGroupForm } from './radio-group-form.ts'
import type { RadioLikeState } from './radio-state.ts'

type ItemView = Pick<AttrView<{ readonly disabled?: boolean }>, 'key' | 'props'>

export const radioItemState = (state: RadioLikeState, { key, props }: ItemView) => ({
  checked: state.value === key,
  disabled: props.disabled === true || isDisabled(state),
  readOnly: state.readOnly,
  required: state.required,
})

export function radioItemAttrs(state: RadioLikeState, view: ItemView): Attributes {
  const { checked, disabled } = radioItemState(state, view)
  return { ...fieldStateAttrs(state), ...checkedAttrs(checked), 'data-disabled': disabled ? '' : null }
}

type GroupState = RadioLikeState & { readonly orientation?: 'horizontal' | 'vertical' }

export const radioGroupAttrs = (state: GroupState): Attributes => ({
  'aria-orientation': state.orientation,
  'data-orientation': state.orientation,
  'aria-required': state.required ? 'true' : null,
  'aria-readonly': state.readOnly ? 'true' : null,
  'aria-disabled': isDisabled(state) ? 'true' : null,
  ...fieldStateAttrs(state),
})

export const radioGroupState = (state: RadioLikeState) => ({
  value: state.value,
  disabled: isDisabled(state),
  readOnly: state.readOnly,
  required: state.required,
})

const itemProps = { value: 'string', disabled: 'boolean' } as const

/** A group of which one item is chosen, its items, and the hidden radio buttons that stand for them in forms. */
export function radioLikeSlots<S extends RadioLikeState, GroupPartState extends object>(
  define: DefineSlot<S, RadioApi>,
  groupState: (state: S) => GroupPartState,
) {
  return {
    group: define({
      role: 'radiogroup',
      keys: { none: 'Focus stays on a radio, whose keydown handles them.' },
      state: groupState,
      attrs: radioGroupAttrs,
      bind: (element, { api, store }) => bindRadioGroupForm(element, api, store),
    }),
    item: define({
      props: itemProps,
      role: 'radio',
      focus: 'roving',
      keys: ['ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Enter', 'Space'],
      state: radioItemState,
      attrs: (state, view) => {
        const { checked, disabled } = radioItemState(state, view)
        const tabindex = isDisabled(state) ? '-1' : view.api.internal.roving.tabIndex(state, view)
        return {
          type: 'button',
          'aria-checked': String(checked),
          disabled: view.props.disabled ? '' : null,
          'aria-disabled': disabled ? 'true' : null,
          tabindex: view.props.disabled ? null : tabindex,
          ...radioItemAttrs(state, view),
        }
      },
      on: {
        mousedown: (event, { props, store }) => {
          if (props.disabled || isDisabled(store.get())) event.preventDefault()
        },
        keydown: (event, { el, api }) => el && api.internal.onKeyDown(event, el),
        keyup: (event, { el, key, props, api }) => {
          if (event.key !== ' ' || el?.localName === 'button' || props.disabled) return
          api.internal.check(key, { reason: 'item-press', event })
        },
      },
      press: ({ key, props, api }, event) => {
        event.preventDefault()
        if (!props.disabled) api.internal.check(key, { reason: 'item-press', event })
      },
      bind: (element, part) => part.api.internal.roving.bind(element, part),
    }),
    input: define({
      props: itemProps,
      attrs: (state, { id, key, props }) => ({
        type: 'radio',
        // Without a common name the browser wouldn't take them for one choice.
        name: state.name ?? (state.required ? id : null),
        value: key,
        form: state.form,
        checked: state.initial === key ? '' : null,
        required: state.required ? '' : null,
        disabled: state.disabled || props.disabled ? '' : null,
        'aria-hidden': 'true',
        tabindex: '-1',
        style: visuallyHiddenStyle,
      }),
      bind: (element, { key, api, store }) =>
        element instanceof HTMLInputElement
          ? bridgeNativeCheckbox(element, {
              checked: () => store.get().value === key,
              indeterminate: () => false,
              subscribe: listener => store.subscribe(listener),
              control: () => api.internal.radio(key),
              focus: api.focus,
              activate: event => api.internal.check(key, { reason: 'item-press', event }),
              reset: api.internal.reset,
              disabled: api.internal.setFormDisabled,
            })
          : undefined,
    }),
  }
}
