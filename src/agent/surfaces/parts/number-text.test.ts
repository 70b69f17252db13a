import { expect, test } from 'vitest'
import { type NumberLimits, parseNumberText } from './number-text.ts'

const tenths = { min: 0, step: 0.1 }

test.each<[string, NumberLimits, number | string | null]>([
  ['', {}, null],
  ['', { required: true }, 'Enter a number.'],
  ['1.50', {}, 1.5],
  ['-.5e1', {}, -5],
  [' 5', {}, 'Enter a valid number.'],
  ['0x10', {}, 'Enter a valid number.'],
  ['1e999', {}, 'Enter a valid number.'],
  ['0.3', tenths, 0.3],
  ['0.35', tenths, 'Use increments of 0.1 from 0.'],
  ['7', { min: 2, step: 5 }, 7],
  ['1', { min: 2 }, 'Enter 2 or more.'],
  ['3', { max: 2 }, 'Enter 2 or less.'],
])('"%s" with %j: %s', (text, limits, expected) =>
  expect(parseNumberText(text, limits)).toEqual(
    typeof expected === 'string' ? { error: expected } : { value: expected },
  ),
)
