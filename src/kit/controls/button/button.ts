import { createPressApi, type PressAction } from '#kit/behaviours/press-action.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { bindButtonElement, buttonAttrs, buttonKeys, buttonRole, type ElementKind } from './button-element.ts'

type State = ReturnType<typeof fromOptions> & {
  formDisabled: boolean
  element: ElementKind
  pending: boolean
  error: unknown
  /** Disabled for the browser, it would lose the focus, and the keys after it would go nowhere. */
  focused: boolean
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
    focused: false,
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
      on: {
        ...buttonKeys,
        focus: (_, { store }) => store.set({ focused: true }),
        blur: (_, { store }) => store.set({ focused: false }),
      },
      asleep: (element, { store }) => bindButtonElement(element, store),
    }),
  }),
})

const isDisabled = ({ disabled, formDisabled }: State) => disabled || formDisabled

function attributesOf(state: State) {
  const { element, type, pending, focused } = state
  const disabled = isDisabled(state)
  const attributes = buttonAttrs(element, { disabled, focusableWhenDisabled: state.focusableWhenDisabled || focused })
  return {
    ...attributes,
    type: attributes.type && type,
    'aria-disabled': pending && !disabled ? 'true' : attributes['aria-disabled'],
    'aria-busy': pending ? 'true' : null,
    'data-pending': pending ? '' : null,
  }
}
