import { createChange } from '#kit/core/state/change.ts'
import type { ComponentContext, OptionValues } from '#kit/core/declaring/declaration.ts'
import { deriveFromState } from '#kit/core/declaring/derive.ts'
import { onFormReset } from '#kit/core/input/form-reset.ts'
import { onNativeValue, setNativeValue } from '#kit/core/input/native-value.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import { movedOffset } from './diff-text.ts'
import { keepLongPastes } from './long-paste.ts'

export type TextField = HTMLInputElement | HTMLTextAreaElement
export type TextState = { value: string; filled: boolean }

type Typed = { readonly value: string; readonly caret: number; readonly timer: ReturnType<typeof setTimeout> }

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
  /** What the person typed and the page has yet to answer. */
  let typed: Typed | undefined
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

  const setValue = (value: string, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
    if (field?.type === 'file' && value !== '') return false
    if (!change('value', value, { reason, event })) return false
    // The page may have set another value when it heard of this one.
    writeAsUser(isControlled() ? value : store.get().value)
    return true
  }
  const clear = (request?: ChangeCause) => setValue('', request)

  const takeEdit = (element: TextField, event: Event) => {
    const { value } = element
    const stored = store.get().value
    if (isWriting || value === stored) return
    const caret = element.selectionStart
    if (change('value', value, { reason: 'input-change', event })) {
      if (isControlled() && caret !== null) awaitAnswer(value, caret)
      return
    }
    if (event instanceof InputEvent && event.isComposing) {
      // React would put the old text back at once, which ends the input method's work.
      if (isControlled()) event.stopPropagation()
      return
    }
    setNativeValue(element, stored)
    if (caret !== null) placeCaret(element, caret - (value.length - stored.length))
  }
  /** A page that controls the value answers within the task; a text that it writes keeps the caret in its place. */
  const awaitAnswer = (value: string, caret: number) => {
    clearTimeout(typed?.timer)
    typed = { value, caret, timer: setTimeout(() => (typed = undefined)) }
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
        if (!isControlled()) store.set({ value: element.value })
        else if (typed) placeCaret(element, movedOffset(typed.value, element.value, typed.caret))
      }),
      onFormReset(element, () => followReset(element)),
      keepLongPastes(element),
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

function placeCaret(element: TextField, offset: number) {
  const caret = Math.max(0, offset)
  element.setSelectionRange(caret, caret)
}

export const isTextField = (element: Element | EventTarget | null): element is TextField =>
  element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement
