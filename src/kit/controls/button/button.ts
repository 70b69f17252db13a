import { createPressApi, type PressAction } from '#kit/behaviours/press-action.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { bindButtonElement, buttonAttrs, buttonKeys, buttonRole, type ElementKind } from './button-element.ts'

type State = ReturnType<typeof fromOptions> & {
  formDisabled: boolean
  element: ElementKind
  pending: boolean
  error: unknown
}

const options = {
  disabled: 'boolean',
  focusableWhenDisabled: 'boolean',
  type: kind<'button' | 'submit' | 'reset'>('string'),
  pendingAnnouncement: 'string',
  action: kind<PressAction>('action'),
} as const

const fromOptions = ({ disabled, focusableWhenDisabled, type }: OptionValues<typeof options>) => ({
  disabled: disabled ?? false,
  focusableWhenDisabled: focusableWhenDisabled ?? false,
  type: type ?? 'button',
})

export const button = defineComponent({
  name: 'button',
  options,
  state: (given): State => ({
    ...fromOptions(given),
    formDisabled: false,
    // Nearly always so; the element tells when it is there.
    element: 'button',
    pending: false,
    error: undefined,
  }),
  sync: fromOptions,
  // Until the first press: a page has many buttons.
  asleep: () => true,
  // Passed on by a function of its own, which leaves the options their type.
  api: context => createPressApi(context),
  slots: define => ({
    root: define({
      role: ({ element }) => buttonRole(element),
      roles: ['button'],
      focus: 'tab-stop',
      state: state => ({ disabled: isDisabled(state), pending: state.pending, error: state.error }),
      attrs: attributesOf,
      press: (view, event) => view.api.internal.press(event),
      on: buttonKeys,
      asleep: (element, { store }) => bindButtonElement(element, store),
    }),
  }),
})

const isDisabled = ({ disabled, formDisabled }: State) => disabled || formDisabled

function attributesOf(state: State) {
  const { element, type, pending, focusableWhenDisabled } = state
  const disabled = isDisabled(state)
  const attributes = buttonAttrs(element, { disabled, focusableWhenDisabled })
  return {
    ...attributes,
    type: attributes.type && type,
    'aria-disabled': pending && !disabled ? 'true' : attributes['aria-disabled'],
    'aria-busy': pending ? 'true' : null,
    'data-pending': pending ? '' : null,
  }
}
