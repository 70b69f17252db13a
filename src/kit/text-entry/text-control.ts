import type { ChangeReason } from '#kit/core/change-source.ts'
import { createChange } from '#kit/core/change.ts'
import type { ComponentContext, OptionValues } from '#kit/core/declaration.ts'
import { deriveFromState } from '#kit/core/derive.ts'
import { onFormReset } from '#kit/core/form-reset.ts'
import { onNativeValue, setNativeValue } from '#kit/core/native-value.ts'

export type TextField = HTMLInputElement | HTMLTextAreaElement
export type TextState = { value: string; filled: boolean }
export type ValueRequest = { readonly reason?: ChangeReason; readonly event?: Event }

export const textOptions = {
  value: 'string',
  defaultValue: 'string',
  onValueChange: 'callback',
  controller: 'value',
} as const

const apis = new WeakMap<Element, TextControlApi>()
export type TextControlApi = ReturnType<typeof createTextInputApi>

export function initialText({ value, defaultValue }: OptionValues<typeof textOptions>): TextState {
  const text = value ?? defaultValue ?? ''
  return { value: text, filled: text !== '' }
}

/** The api of the kit's input or text area that the element is. */
export const textControlOf = (element: Element): TextControlApi | undefined => apis.get(element)

/** Mirrors the value of a native text field, which keeps the browser's own editing. */
export function createTextInputApi(context: ComponentContext<typeof textOptions, TextState>) {
  const { store } = context
  const change = createChange(context)
  let field: TextField | undefined
  /** The field's own `input` event is the kit's doing. */
  let isWriting = false
  /** How much text followed the caret when the person typed what the page has yet to answer. */
  let typed: { readonly following: number | undefined; readonly timer: ReturnType<typeof setTimeout> } | undefined
  deriveFromState(context, ['filled'], ({ value }) => ({ filled: value !== '' }))

  const isControlled = () => context.options().value !== undefined
  const writeAsUser = (value: string) => {
    if (!field || field.value === value) return
    isWriting = true
    try {
      setNativeValue(field, value, { asUser: true })
    } finally {
      isWriting = false
    }
  }

  const setValue = (value: string, { reason = 'imperative', event }: ValueRequest = {}): boolean => {
    if (field?.type === 'file' && value !== '') return false
    if (!change('value', value, { reason, event })) return false
    // The page may have set another value when it heard of this one.
    writeAsUser(isControlled() ? value : store.get().value)
    return true
  }
  const clear = (request?: ValueRequest) => setValue('', request)

  const takeEdit = (element: TextField, event: Event) => {
    const { value } = element
    const stored = store.get().value
    if (isWriting || value === stored) return
    const caret = element.selectionStart
    const following = caret === null ? undefined : value.length - caret
    if (change('value', value, { reason: 'input-change', event })) {
      if (isControlled()) awaitAnswer(following)
      return
    }
    if (event instanceof InputEvent && event.isComposing) {
      // React would put the old text back at once, which ends the input method's work.
      if (isControlled()) event.stopPropagation()
      return
    }
    setNativeValue(element, stored)
    placeCaret(element, following)
  }
  /** A page that controls the value answers within the task; a text that it writes keeps the caret in its place. */
  const awaitAnswer = (following: number | undefined) => {
    clearTimeout(typed?.timer)
    typed = { following, timer: setTimeout(() => (typed = undefined)) }
  }
  const followReset = (element: TextField) => {
    const value = context.options().defaultValue ?? element.value
    const isTaken = value !== store.get().value && change('value', value, { reason: 'reset' })
    // Where the page decides about the value, it passes the new one itself.
    if (!isTaken || !isControlled()) setNativeValue(element, store.get().value)
  }

  const bind = (element: HTMLElement) => {
    if (!isTextField(element)) return undefined
    field = element
    apis.set(element, api)
    if (!isControlled()) {
      const isBlank = element.value === '' && element.defaultValue === '' && element.type !== 'file'
      if (isBlank) setNativeValue(element, store.get().value)
      store.set({ value: element.value })
    }
    const onEdit = (event: Event) => takeEdit(element, event)
    element.addEventListener('input', onEdit)
    element.addEventListener('compositionend', onEdit)
    const stops = [
      onNativeValue(element, kind => {
        if (kind !== 'write') return
        if (isControlled()) placeCaret(element, typed?.following)
        else store.set({ value: element.value })
      }),
      onFormReset(element, () => followReset(element)),
    ]
    return () => {
      clearTimeout(typed?.timer)
      apis.delete(element)
      if (field === element) field = undefined
      element.removeEventListener('input', onEdit)
      element.removeEventListener('compositionend', onEdit)
      stops.forEach(stop => stop())
    }
  }

  const api = {
    getValue: () => store.get().value,
    setValue,
    clear,
    focus: () => field?.focus(),
    internal: {
      control: () => field,
      bind,
      clearPress: (event: Event) => clear({ reason: 'clear-press', event }),
    },
  }
  return api
}

function placeCaret(element: TextField, following: number | undefined) {
  if (following === undefined) return
  const caret = Math.max(0, element.value.length - following)
  element.setSelectionRange(caret, caret)
}

export const isTextField = (element: Element | EventTarget | null): element is TextField =>
  element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement
