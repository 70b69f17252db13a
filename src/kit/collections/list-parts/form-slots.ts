import { openAttrs } from '#kit/behaviours/state-attributes.ts'
import type { SlotSpec } from '#kit/core/declaring/declaration.ts'
import { bridgeNativeInput, visuallyHiddenStyle } from '#kit/core/input/form-bridges.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { isLabelable, linkNativeLabels, nativeLabels } from '#kit/core/input/native-labels.ts'
import { type FieldState, fieldStateAttrs, isDisabled } from './field-state.ts'
import type { ValueControl } from './value-control.ts'

type FormState = FieldState & { multiple: boolean; autoComplete?: string }
type FormApi = {
  readonly focus: () => void
  readonly internal: Pick<ValueControl, 'fieldText' | 'reset'> &
    Partial<Pick<ValueControl, 'autofill'>> & {
      /** What the person sees and uses. */
      readonly controlElement: () => HTMLElement | undefined
    }
}

/** The element around a component that opens. */
export const formRootSlot = ({ focusOnSelfClick }: { readonly focusOnSelfClick: boolean }) =>
  ({
    attrs: state => ({ ...fieldStateAttrs(state), ...openAttrs(state.open) }),
    press: ({ el, api, store }, { target }) => {
      // A press that goes from the trigger to an item ends as a click on what encloses both.
      if (focusOnSelfClick && target === el && !store.get().open) api.focus()
    },
  }) satisfies SlotSpec<FieldState & { open: boolean }, Pick<FormApi, 'focus'>>

/** The hidden native field that stands for the component in its form. */
export const formInputSlot = {
  attrs: (state, { id, api }) => ({
    id: `${id}-form-input`,
    name: state.multiple ? null : state.name,
    value: api.internal.fieldText(),
    form: state.form,
    autocomplete: state.autoComplete,
    required: state.required ? '' : null,
    disabled: isDisabled(state) ? '' : null,
    'aria-hidden': 'true',
    tabindex: '-1',
    style: visuallyHiddenStyle,
  }),
  bind: (element, { api, store }) => {
    if (!(element instanceof HTMLTextAreaElement)) return undefined
    const { fieldText, reset, autofill, controlElement } = api.internal
    const stopLabels = nameByLabels(element, controlElement)
    const stop = bridgeNativeInput(element, {
      value: fieldText,
      subscribe: listener => store.subscribe(listener),
      focus: api.focus,
      autofill,
      reset,
      disabled: formDisabled => store.set({ formDisabled }),
    })
    return () => {
      stopLabels()
      stop()
    }
  },
} satisfies SlotSpec<FormState, FormApi>

const valueInputProps = { id: 'string', value: 'string' } as const

/** Carries one of several values into the form. */
export const valueInputSlot = {
  props: valueInputProps,
  attrs: (state, { props }) => ({
    type: 'hidden',
    name: state.name,
    value: props.value,
    form: state.form,
    disabled: isDisabled(state) ? '' : null,
  }),
} satisfies SlotSpec<FieldState, unknown, typeof valueInputProps>

/** The browser ties labels to the hidden field, not to what the person sees. */
function nameByLabels(field: HTMLTextAreaElement, controlElement: () => HTMLElement | undefined): () => void {
  let hasStopped = false
  let stop: (() => void) | undefined
  queueFlush(() => {
    const control = controlElement()
    if (control && !hasStopped && !isLabelable(control)) stop = linkNativeLabels(control, () => nativeLabels(field))
  })
  return () => {
    hasStopped = true
    stop?.()
  }
}
