import { decimalsOf } from './step-grid.ts'

export type NumberFormat = Intl.NumberFormatOptions

const formatters = new Map<string, Intl.NumberFormat>()

/** Formatters are expensive to make, so each is made once. */
export function numberFormatter(locale: string, format?: NumberFormat): Intl.NumberFormat {
  const key = `${locale} ${JSON.stringify(format)}`
  const known = formatters.get(key)
  if (known) return known
  const formatter = new Intl.NumberFormat(locale, format)
  formatters.set(key, formatter)
  return formatter
}

/** The number as text; empty without one. */
export function formatNumber(
  value: number | null | undefined,
  locale: string,
  format?: NumberFormat | ((value: number) => string),
): string {
  if (value === null || value === undefined || !Number.isFinite(value)) return ''
  if (typeof format === 'function') return format(value)
  const formatter = numberFormatter(locale, format)
  const text = formatter.format(value)
  // Some languages have one word for "2 days", which hides the sign.
  const hidesSign = value < 0 && !formatter.formatToParts(value).some(({ type }) => type === 'integer')
  return hidesSign ? minusOf(formatter) + text : text
}

/** The format with as many decimals as numbers on a grid of the step have. */
export function formatForStep(format: NumberFormat | undefined, step: number): NumberFormat {
  if (format?.maximumFractionDigits !== undefined || format?.maximumSignificantDigits !== undefined) return format
  const ofStep = decimalsOf(step) - (format?.style === 'percent' ? 2 : 0)
  const usual = numberFormatter('en-US', format).resolvedOptions().maximumFractionDigits ?? 0
  return { ...format, maximumFractionDigits: Math.max(format?.minimumFractionDigits ?? 0, ofStep, usual) }
}

function minusOf(formatter: Intl.NumberFormat): string {
  const parts = formatter.formatToParts(-3)
  const end = parts.findIndex(({ type }) => type === 'minusSign') + 1
  return parts
    .slice(0, end)
    .map(({ value }) => value)
    .join('')
}
