import { readLocale } from '#kit/behaviours/locale.ts'
import { isPartialNumber } from '#kit/behaviours/numbers/parse-number.ts'
import { snapToStep } from '#kit/behaviours/numbers/step-grid.ts'
import { isLocked } from '#kit/collections/list-parts/field-state.ts'
import { checkAutofill, setNativeValue } from '#kit/core/input/native-value.ts'
import { deepActiveElement } from '#kit/core/input/page.ts'
import { displayOf, numberIn, type NumberInputState, type NumberValue, textOf } from './number-input-state.ts'
import type { NumberInputContext, NumberValueControl } from './number-value.ts'

/** A change of these shows the same value differently. */
const DISPLAY: ReadonlySet<string> = new Set<keyof NumberInputState>([
  'format',
  'locale',
  'pageLocale',
  'step',
  'smallStep',
])

/** Keeps the field's text and the value together, and leaves the text alone while the person types it. */
export function createNumberTyping({ store }: Pick<NumberInputContext, 'store'>, value: NumberValueControl) {
  let isTyping = false

  const showValue = () => {
    isTyping = false
    const state = store.get()
    store.set({ text: textOf(state, state.value) })
  }
  store.subscribe((_live, _quiet, changed) => {
    const state = store.get()
    const isOutdated = changed.includes('value')
      ? numberIn(state, state.text) !== state.value
      : !isTyping && changed.some(key => DISPLAY.has(key))
    if (isOutdated) store.set({ text: textOf(state, state.value) })
  })

  const typed = (text: string, event?: Event) => {
    isTyping = true
    store.set({ text })
    const state = store.get()
    const number = numberIn(state, text)
    const isInRange = number === null ? text.trim() === '' : number >= state.min && number <= state.max
    if (isInRange || state.parse) value.change(number, { reason: 'input-change', event })
  }
  const commitText = (event?: Event) => {
    const state = store.get()
    if (isLocked(state)) return
    if (isTyping) {
      const next = typedValue(state)
      if (next !== state.value) value.change(next, { reason: 'input-commit', event })
    }
    if (!isUnread(state)) showValue()
    value.commit(event)
  }

  return {
    typed,
    commitText,
    showValue,
    /** The number that a step starts from. */
    number: (): number => {
      const state = store.get()
      return (isTyping ? numberIn(state, state.text) : null) ?? state.value ?? 0
    },
    /** Keeps out what can't become a number. */
    beforeInput: (event: InputEvent, { value: text, selectionStart, selectionEnd }: HTMLInputElement) => {
      const { data, inputType, isComposing } = event
      if (isComposing || data === null || !inputType.startsWith('insert')) return
      const state = store.get()
      if (state.parse) return
      const next = text.slice(0, selectionStart ?? 0) + data + text.slice(selectionEnd ?? 0)
      if (!isPartialNumber(next, ...displayOf(state), { allowNegative: state.min < 0 })) event.preventDefault()
    },
    /** Takes what the browser filled in before the kit knew the field. */
    bind: (field: HTMLInputElement) => {
      checkAutofill(
        field,
        () => [store.get().text],
        () => {
          if (store.get().pageLocale === null) readLocale(field, pageLocale => store.set({ pageLocale }))
          typed(field.value)
          if (deepActiveElement(field.ownerDocument) !== field) commitText()
        },
      )
    },
    /** After a form reset the field must not keep what the browser put into it. */
    write: (field: HTMLElement | undefined) => {
      if (field instanceof HTMLInputElement) setNativeValue(field, store.get().text)
    },
  }
}
export type NumberTyping = ReturnType<typeof createNumberTyping>

const isUnread = (state: NumberInputState) =>
  state.parse !== undefined && state.text.trim() !== '' && numberIn(state, state.text) === null

function typedValue(state: NumberInputState): NumberValue {
  if (state.text.trim() === '') return null
  const number = numberIn(state, state.text)
  if (state.parse) return number
  return number === null ? state.value : snapToStep(number, state)
}
