import type { NumberFormat } from './number-format.ts'
import { numberFormatSymbols, type NumberSymbols, toPlainSigns, toWord } from './number-symbols.ts'
import { decimalsOf, roundTo } from './step-grid.ts'

const NUMBER = /^-?(\d+\.?\d*|\.\d+)$/
const PARTIAL_NUMBER = /^-?\d*\.?\d*$/
/** What no number holds. */
const NO_NUMBER = '?'

/** Reads a number as the locale and the format write it; nothing when the text is none. */
export function parseNumber(text: string, locale: string, format?: NumberFormat): number | null {
  const symbols = numberFormatSymbols(locale, format)
  const word = numberOfWord(text, symbols)
  if (word !== undefined) return word / symbols.divisor
  const normal = normalizeNumberText(text, symbols)
  if (!NUMBER.test(normal)) return null
  const written = Number(normal)
  const value = roundTo(written / symbols.divisor, decimalsOf(written) + 2)
  return Number.isFinite(value) ? value : null
}

/** Whether the text may become a number as the person goes on typing. */
export function isPartialNumber(
  text: string,
  locale: string,
  format?: NumberFormat,
  { allowNegative = true }: { readonly allowNegative?: boolean } = {},
): boolean {
  const symbols = numberFormatSymbols(locale, format)
  const word = numberOfWord(text, symbols)
  if (word !== undefined) return allowNegative || word >= 0
  const normal = normalizeNumberText(text, symbols)
  return PARTIAL_NUMBER.test(normal) && (allowNegative || !normal.startsWith('-'))
}

/** The number's text in ASCII digits, with a point and a leading minus, as far as it is one. */
export function normalizeNumberText(text: string, { group, decimal, strip, digits }: NumberSymbols): string {
  const plain = toPlainSigns(text)
  const isBracketed = /^\s*\(.*\)\s*$/.test(plain)
  let number = Array.from(plain, character => digits.get(character) ?? character).join('')
  for (const around of strip) number = number.replaceAll(around, '')

  const isBlankGroup = group.trim() === ''
  const point = number.indexOf(decimal)
  if (!isBlankGroup && point >= 0 && number.includes(group, point + 1)) return NO_NUMBER
  if (!isBlankGroup) number = number.replaceAll(group, '')
  number = number.replace(/\s/g, '')
  if (APOSTROPHES.includes(group)) for (const sign of APOSTROPHES) number = number.replaceAll(sign, '')
  if (decimal !== '.') number = number.replaceAll(decimal, '.')

  if (isBracketed) return `-${number.replace(/[()]/g, '')}`
  if (/^\d.*-$/.test(number)) return `-${number.slice(0, -1)}`
  return number.replace(/^\+/, '')
}

/** People type the one where the locale writes the other. */
const APOSTROPHES = ["'", '\u2019']

function numberOfWord(text: string, { words }: NumberSymbols): number | undefined {
  if (words.size === 0) return undefined
  const word = toWord(text)
  const isNegative = word.startsWith('-')
  const value = words.get(isNegative ? word.slice(1) : word)
  return value !== undefined && isNegative ? -value : value
}
