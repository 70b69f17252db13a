import { expect, test } from 'vitest'
import { formatBalance, formatCents, formatMicros } from './money.ts'

test.each([
  [20_000_000, '$20.00'],
  [5000, '$0.01'],
  [4999, '<$0.01'],
  [0, '$0.00'],
  [-3_000_000, '$0.00'],
])('%d micros read %s', (micros, text) => expect(formatMicros(micros)).toBe(text))

test('what is owed and what a seat costs keep their own forms', () => {
  expect(formatBalance(-2_500_000)).toBe('-$2.50')
  expect([3000, 2999].map(formatCents)).toEqual(['$30', '$29.99'])
})
