import { expect, it } from 'vitest'
import { formatForStep, formatNumber, type NumberFormat } from './number-format.ts'
import { isPartialNumber, parseNumber } from './parse-number.ts'

const days: NumberFormat = { style: 'unit', unit: 'day', unitDisplay: 'long' }
const dollars: NumberFormat = { style: 'currency', currency: 'USD', currencySign: 'accounting' }

it.each<[string, string, NumberFormat | undefined, number | null]>([
  ['1.234,5', 'de-DE', undefined, 1234.5],
  ['1,234.5', 'de-DE', undefined, null],
  ['(12)', 'en-US', undefined, -12],
  ['12-', 'en-US', undefined, -12],
  ['\uff0b\uff11\uff12', 'en-US', undefined, 12],
  ["1'234", 'de-CH', undefined, 1234],
  ['1\u2019234', 'de-CH', undefined, 1234],
  ['1 234,5', 'fr-FR', undefined, 1234.5],
  ['50', 'en-US', { style: 'percent' }, 0.5],
  ['.5', 'en-US', undefined, 0.5],
  ['1e3', 'en-US', undefined, null],
  ['-0', 'en-US', undefined, 0],
  ['', 'en-US', undefined, null],
  ['-', 'en-US', undefined, null],
])('reads %j in %s', (text, locale, format, expected) => {
  expect(parseNumber(text, locale, format)).toBe(expected)
})

it.each<[string, NumberFormat | undefined]>([
  ['en-US', dollars],
  ['ar-EG', { style: 'percent', maximumFractionDigits: 1 }],
  ['fa', { style: 'currency', currency: 'EUR' }],
  ['sv', undefined],
  ['en-US', days],
  // Two days are one word there, the same for minus two.
  ['he', days],
  ['zh-u-nu-hanidec', undefined],
])('reads back what it wrote in %s (%j)', (locale, format) => {
  const values = [0, 1, 2, 21, -1, -2, -1234.5, 1234567.25, 0.25]
  expect(values.map(value => parseNumber(formatNumber(value, locale, format), locale, format))).toEqual(values)
})

it.each([
  ['-', true, true],
  ['-', false, false],
  ['1,', true, true],
  ['1.', false, true],
  ['1.2.', true, false],
  ['1.2,', true, false],
  ['12a', true, false],
])('%j may become a number (negative ones: %s): %s', (text, allowNegative, expected) => {
  expect(isPartialNumber(text, 'en-US', undefined, { allowNegative })).toBe(expected)
})

it.each<[string, number, NumberFormat | undefined, number | undefined]>([
  ['the step', 0.0001, undefined, 4],
  ['percents of the step', 0.0001, { style: 'percent' }, 2],
  ['the format', 0.001, { maximumFractionDigits: 0 }, 0],
  ['the currency', 1, { style: 'currency', currency: 'USD' }, 2],
])('shows as many decimals as %s has', (_, step, format, expected) => {
  expect(formatForStep(format, step).maximumFractionDigits).toBe(expected)
})
