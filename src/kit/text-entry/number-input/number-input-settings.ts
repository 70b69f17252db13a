import type { NumberFormat } from '#kit/behaviours/numbers/number-format.ts'
import { decimalsOf, roundTo } from '#kit/behaviours/numbers/step-grid.ts'
import { fieldOptions, syncField } from '#kit/collections/list-parts/field-state.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'

export const settingOptions = {
  ...fieldOptions,
  min: 'number',
  max: 'number',
  step: 'number',
  largeStep: 'number',
  smallStep: 'number',
  format: kind<NumberFormat>('value'),
  locale: 'string',
  /**
   * Reads the text in place of the locale's rules. What it answers is taken as it is; a text that it can't read stays in
   * the field, without a value.
   */
  parse: kind<(text: string) => number | null>('value'),
  /** Whether the wheel steps while the field has the focus. */
  wheel: 'boolean',
} as const

export type NumberInputSettings = ReturnType<typeof numberInputSettings>

/** The options, with what holds where the page doesn't say. */
export function numberInputSettings(options: OptionValues<typeof settingOptions>) {
  const { min = -Infinity, max = Infinity, format, locale, parse, wheel = false } = options
  const step = positive(options.step) ?? usualStep(format)
  return {
    ...syncField(options),
    min,
    max,
    step,
    largeStep: positive(options.largeStep) ?? 10 * step,
    smallStep: positive(options.smallStep) ?? roundTo(step / 10, decimalsOf(step) + 1),
    format,
    locale,
    parse,
    wheel,
  }
}

const positive = (value: number | undefined) => (value !== undefined && value > 0 ? value : undefined)

/** 1, or for percentages the last digit that they show. */
function usualStep(format: NumberFormat | undefined): number {
  if (format?.style !== 'percent') return 1
  return Number(`1e-${2 + (format.maximumFractionDigits ?? format.minimumFractionDigits ?? 0)}`)
}
