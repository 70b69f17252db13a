import type { ComponentProps } from 'react'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import type { ComponentContext, OptionKinds } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { setNativeValue } from '#kit/core/input/native-value.ts'
import { isTextField, textControlOf, type TextField } from './text-control.ts'
import { flagAttributes } from './text-field-slot.ts'
import { trackTextField } from './track-text-field.ts'

type State = { filled: boolean; disabled: boolean; readOnly: boolean }

const FIELD = 'input:not([type="hidden"]), textarea'
const PRESSABLE = 'button, a[href], input, textarea, select, label, [tabindex]'

const inputGroup = defineComponent({
  name: 'input',
  state: (): State => ({ filled: false, disabled: false, readOnly: false }),
  api: createInputGroupApi,
  slots: define => ({
    group: define({
      state: state => state,
      attrs: flagAttributes,
      on: { keydown: (event, { api }) => api.internal.escapeKey(event) },
      press: ({ el, api }, { target }) => {
        if (!el || !(target instanceof Element) || !target.isConnected) return
        const pressable = target.closest(PRESSABLE)
        if (!pressable || pressable === el || !el.contains(pressable)) api.control()?.focus()
      },
      bind: (element, { api }) => trackTextField(element, api.control, api.internal.update),
    }),
    clear: define({
      present: canClear,
      attrs: state => ({ type: 'button', ...flagAttributes(state) }),
      press: ({ api }, event) => api.clear(event),
    }),
  }),
  agent: { shown: () => false },
})

const { Root, Group, Clear } = bindParts(inputGroup, { group: 'div', clear: 'button' })

/** Shows an `InputGroupClear` inside it while its text field can be emptied. */
export const InputGroup = (props: ComponentProps<typeof Group>) => (
  <Root>
    <Group {...props} />
  </Root>
)
export { Clear as InputGroupClear }

function createInputGroupApi(context: ComponentContext<OptionKinds, State>) {
  const { store } = context
  const control = (): TextField | undefined => {
    const field = context.element('group')?.querySelector(FIELD) ?? null
    return isTextField(field) ? field : undefined
  }
  const clear = (event: Event) => {
    const field = control()
    const { disabled, readOnly } = store.get()
    if (!field || disabled || readOnly) return
    const known = textControlOf(field)
    if (known) known.internal.clearPress(event)
    else setNativeValue(field, '', { asUser: true })
    field.focus()
  }
  const escapeKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.target !== control() || !context.element('clear') || !canClear(store.get()))
      return
    clear(event)
    event.preventDefault()
  }
  return { control, clear, internal: { update: (state: State) => store.set(state), escapeKey } }
}

function canClear({ filled, disabled, readOnly }: State) {
  return filled && !disabled && !readOnly
}
