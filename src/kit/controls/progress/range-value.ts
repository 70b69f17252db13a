import { localeOf } from '#kit/behaviours/locale.ts'
import { formatNumber, type NumberFormat } from '#kit/behaviours/numbers/number-format.ts'
import { clamp, roundTo } from '#kit/behaviours/numbers/step-grid.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'

type Value = number | null

/** What a page's own label for the value is made from. */
export type ValueLabelContext = {
  readonly formatted: string
  readonly percent: number | null
  readonly min: number
  readonly max: number
}

export const rangeOptions = {
  min: 'number',
  max: 'number',
  /** How the value is written; as a percentage of the range unless it says otherwise. */
  format: kind<NumberFormat | ((value: number) => string)>('value'),
  locale: 'string',
  getValueLabel: kind<(value: Value, context: ValueLabelContext) => string>('value'),
} as const

export type RangeSettings = ReturnType<typeof rangeSettings>
export type RangeState = RangeSettings & {
  value: Value
  /** How many label parts there are. */
  labels: number
  bound: boolean
  /** The page's language, once it is known. */
  pageLocale: string | null
}

export function rangeSettings({ min, max, format, locale, getValueLabel }: OptionValues<typeof rangeOptions>) {
  const lowest = finiteOr(min, 0)
  return { min: lowest, max: Math.max(lowest, finiteOr(max, 100)), format, locale, getValueLabel }
}

export const finiteOr = (value: number | null | undefined, fallback: number): number =>
  typeof value === 'number' && Number.isFinite(value) ? value : fallback

type Range = Pick<RangeState, 'value' | 'min' | 'max'>

/** How much of the range the value fills; nothing without a value. */
export function valuePercent({ value, min, max }: Range): number | null {
  if (value === null) return null
  if (max <= min) return value >= max ? 100 : 0
  return ((clamp(value, min, max) - min) / (max - min)) * 100
}

/** The same for styles. */
export function percentStyle(state: Range): string | undefined {
  const percent = valuePercent(state)
  return percent === null ? undefined : `${roundTo(percent, 4)}%`
}

type Shown = Range & Pick<RangeState, 'format' | 'locale' | 'pageLocale'>

export function formatValueText(state: Shown): string {
  const { value, format } = state
  if (value === null) return ''
  if (typeof format === 'function') return format(value)
  const locale = localeOf(state)
  if (format && format.style !== 'percent') return formatNumber(value, locale, format)
  return formatNumber((valuePercent(state) ?? 0) / 100, locale, format ?? { style: 'percent' })
}

/** What assistive technology says of the value. */
export function valueTextLabel(state: Shown & Pick<RangeState, 'getValueLabel'>): string | undefined {
  const { value, min, max, getValueLabel } = state
  const formatted = formatValueText(state)
  if (!getValueLabel) return formatted || undefined
  return getValueLabel(value, { formatted, percent: valuePercent(state), min, max })
}
