import { createPressApi, type PressAction } from '#kit/behaviours/press-action.ts'
import { withSource } from '#kit/core/state/change-source.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { watchFormDisabled } from '#kit/core/input/fieldset-disabled.ts'
import type { PartView } from '#kit/core/parts/part.ts'

type ElementKind = 'button' | 'link' | 'other'
type RootView = Pick<PartView<object, unknown, State>, 'el' | 'store'>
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
  api: createPressApi,
  slots: define => ({
    root: define({
      role: ({ element }) => (element === 'other' ? 'button' : null),
      roles: ['button'],
      focus: 'tab-stop',
      state: state => ({ disabled: isDisabled(state), pending: state.pending, error: state.error }),
      attrs: attributesOf,
      press: (view, event) => view.api.internal.press(event),
      on: { keydown: onKeyDown, keyup: onKeyUp },
      asleep: (element, part) => {
        part.store.set({ element: elementKind(element) })
        const mayBeInFieldset = !element.isConnected || element.closest('fieldset')
        return mayBeInFieldset ? watchFormDisabled(element, part.store) : undefined
      },
    }),
  }),
})

const isDisabled = ({ disabled, formDisabled }: State) => disabled || formDisabled

function elementKind(element: HTMLElement): ElementKind {
  if (element.localName === 'button') return 'button'
  return element.matches('a[href]') ? 'link' : 'other'
}

function attributesOf(state: State) {
  const { element, type, pending, focusableWhenDisabled } = state
  const disabled = isDisabled(state)
  const inert = disabled && !focusableWhenDisabled
  const isNative = element === 'button'
  // The browser says itself that a native button is disabled.
  const saysDisabled = disabled ? !isNative || !inert : pending
  return {
    type: isNative ? type : null,
    disabled: isNative && inert ? '' : null,
    tabindex: isNative ? null : inert ? '-1' : element === 'other' ? '0' : null,
    'aria-disabled': saysDisabled ? 'true' : null,
    'aria-busy': pending ? 'true' : null,
    'data-disabled': disabled ? '' : null,
    'data-pending': pending ? '' : null,
  }
}

/** Where Space went down: it presses only what it also comes up on. */
let held: HTMLElement | undefined

function onKeyDown(event: KeyboardEvent, { el, store }: RootView) {
  if (!el || event.target !== el || store.get().element !== 'other') return
  if (event.key !== 'Enter' && event.key !== ' ') return
  event.preventDefault()
  if (event.key === ' ') held = el
  else if (!event.repeat) clickByKey(el, event)
}

function onKeyUp(event: KeyboardEvent, { el }: RootView) {
  if (event.key !== ' ') return
  if (el && el === held) clickByKey(el, event)
  held = undefined
}

const clickByKey = (element: HTMLElement, { isTrusted }: KeyboardEvent) =>
  isTrusted ? withSource('keyboard', () => element.click()) : element.click()
