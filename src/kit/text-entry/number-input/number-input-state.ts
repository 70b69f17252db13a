import { localeOf } from '#kit/behaviours/locale.ts'
import { formatForStep, formatNumber } from '#kit/behaviours/numbers/number-format.ts'
import { parseNumber } from '#kit/behaviours/numbers/parse-number.ts'
import { alignedMax, decimalsOf, type StepSize } from '#kit/behaviours/numbers/step-grid.ts'
import { isLocked } from '#kit/collections/list-parts/field-state.ts'
import type { OptionParser, OptionValues } from '#kit/core/declaring/declaration.ts'
import { type NumberInputSettings, numberInputSettings, settingOptions } from './number-input-settings.ts'

/** Null is the empty field. */
export type NumberValue = number | null
export type Platform = 'ios' | 'android' | 'other'
export type Direction = 1 | -1

const numberOption: OptionParser<NumberValue | undefined> = text => {
  if (text === null || text === undefined) return undefined
  return text.trim() === '' ? null : finite(Number(text))
}

export const numberInputOptions = {
  ...settingOptions,
  value: numberOption,
  defaultValue: numberOption,
  onValueChange: 'callback',
  onValueCommit: 'callback',
  controller: 'value',
  /** The id of the text field. */
  controlId: 'string',
} as const
type Options = OptionValues<typeof numberInputOptions>

export type NumberInputState = NumberInputSettings & {
  value: NumberValue
  /** What a form reset goes back to. */
  initial: NumberValue
  /** What the field shows. */
  text: string
  /** The page's language, once it is known. */
  pageLocale: string | null
  formDisabled: boolean
  controlId: string | undefined
  /** Whether the pointer drags the value. */
  scrubbing: boolean
  platform: Platform
  /** Where the pointer would be while it is locked. */
  cursor: { readonly x: number; readonly y: number } | null
}

export function initialState(options: Options): NumberInputState {
  const { defaultValue } = options
  const value = finite(options.value === undefined ? defaultValue : options.value)
  const state = {
    ...numberInputSettings(options),
    value,
    initial: defaultValue === undefined ? value : finite(defaultValue),
    text: '',
    pageLocale: null,
    formDisabled: false,
    controlId: options.controlId,
    scrubbing: false,
    platform: 'other' as const,
    cursor: null,
  }
  return { ...state, text: textOf(state, value) }
}

export function stateOfOptions(options: Options): Partial<NumberInputState> {
  const { value, defaultValue, controlId } = options
  return {
    ...numberInputSettings(options),
    ...(value !== undefined && { value: finite(value) }),
    ...(defaultValue !== undefined && { initial: finite(defaultValue) }),
    ...(controlId !== undefined && { controlId }),
  }
}

export const finite = (value: NumberValue | undefined): NumberValue =>
  value !== null && value !== undefined && Number.isFinite(value) ? value : null

type Display = Pick<NumberInputState, 'locale' | 'pageLocale' | 'format' | 'step' | 'smallStep'>

/** The locale and the format in which the field shows numbers. */
export function displayOf(state: Display) {
  const { format, step, smallStep } = state
  return [localeOf(state), formatForStep(format, decimalsOf(smallStep) > decimalsOf(step) ? smallStep : step)] as const
}
export const textOf = (state: Display, value: NumberValue) => formatNumber(value, ...displayOf(state))
export const numberIn = (state: Display & Pick<NumberInputState, 'parse'>, text: string) =>
  state.parse ? state.parse(text) : parseNumber(text, ...displayOf(state))

export function isAtBound({ value, min, max, step, smallStep }: NumberInputState, way: Direction, size?: StepSize) {
  if (value === null) return false
  return way < 0 ? value <= min : value >= alignedMax({ min, max, step: size === 'small' ? smallStep : step })
}

export const canStep = (state: NumberInputState, way: Direction, size?: StepSize): boolean =>
  !isLocked(state) && !isAtBound(state, way, size)

/** The keyboard that touch screens show; not all of theirs have a minus. */
export function numberInputMode({ min, step, platform }: NumberInputState) {
  if (min < 0 && platform === 'ios') return 'text'
  if (min < 0 && platform === 'android') return 'numeric'
  return decimalsOf(step) > 0 ? 'decimal' : 'numeric'
}
