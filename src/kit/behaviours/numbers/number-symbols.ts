import { type NumberFormat, numberFormatter } from './number-format.ts'

/** How a locale and a format write numbers. */
export type NumberSymbols = {
  readonly group: string
  readonly decimal: string
  /** What stands around a number, such as its currency; the longest first. */
  readonly strip: readonly string[]
  /** The locale's digits, with the ASCII digit for each. */
  readonly digits: ReadonlyMap<string, string>
  readonly divisor: number
  /** Numbers that are written as words, by these. */
  readonly words: ReadonlyMap<string, number>
}

/** Together they show every sign, and the plural forms of units. */
const SAMPLES = [-12345.6, 12345.6, 0, 1, 2, 3, 5, 11, 21, 22, 1.5, 0.1]
const AROUND: ReadonlySet<string> = new Set(['currency', 'percentSign', 'unit', 'literal', 'plusSign'])

const known = new Map<string, NumberSymbols>()

export function numberFormatSymbols(locale: string, format?: NumberFormat): NumberSymbols {
  const key = `${locale} ${JSON.stringify(format)}`
  const symbols = known.get(key) ?? readSymbols(locale, format)
  known.set(key, symbols)
  return symbols
}

/** The text with the signs and digits of ASCII, and without marks of the writing direction. */
export const toPlainSigns = (text: string): string =>
  text
    .replace(/[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g, '')
    .replace(/[\u2212\u2012\u2013\ufe63\uff0d]/g, '-')
    .replace(/[\ufe62\uff0b]/g, '+')
    .replace(/[\uff10-\uff19\uff0c\uff0e]/g, wide => String.fromCharCode(wide.charCodeAt(0) - FULL_WIDTH_OFFSET))

export const toWord = (text: string): string => toPlainSigns(text).replace(/\s/g, '')

const FULL_WIDTH_OFFSET = 0xfee0

function readSymbols(locale: string, format: NumberFormat | undefined): NumberSymbols {
  const formatter = numberFormatter(locale, format)
  const { numberingSystem } = formatter.resolvedOptions()
  const samples = SAMPLES.map(value => ({ value, parts: formatter.formatToParts(value) }))
  const parts = samples.flatMap(sample => sample.parts)
  const plainParts = numberFormatter(locale, { numberingSystem, minimumFractionDigits: 1 }).formatToParts(12345.6)
  const separator = (type: 'group' | 'decimal') => [...parts, ...plainParts].find(part => part.type === type)?.value

  const around = parts.filter(({ type }) => AROUND.has(type)).map(({ value }) => toPlainSigns(value).trim())
  const words = samples
    .filter(({ value, parts: own }) => value > 0 && Number.isInteger(value) && !own.some(isInteger))
    .map(({ value, parts: own }) => [toWord(own.map(part => part.value).join('')), value] as const)
  const digits = Array.from({ length: 10 }, (_, digit) => {
    const own = numberFormatter(locale, { numberingSystem, useGrouping: false }).format(digit)
    return [own, String(digit)] as const
  })
  return {
    group: separator('group') ?? ',',
    decimal: separator('decimal') ?? '.',
    strip: [...new Set(around)].filter(Boolean).toSorted((a, b) => b.length - a.length),
    digits: new Map(digits),
    divisor: format?.style === 'percent' ? 100 : 1,
    // Of numbers with the same word the first wins.
    words: new Map(words.toReversed()),
  }
}

const isInteger = ({ type }: Intl.NumberFormatPart) => type === 'integer'
