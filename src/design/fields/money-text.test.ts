import { expect, test } from 'vitest'
import { readMoney } from './money-text.ts'

const range = { min: 0, max: 10_000 }

test.each([
  ['40', 40],
  ['40,00', 40],
  ['40.00', 40],
  ['$15,5', 15.5],
  ['15.', 15],
  ['1,234.50', 1234.5],
  ['1.234,50', 1234.5],
  ['1 234,50', 1234.5],
])('%s is clear', (text, amount) => {
  expect(readMoney(text, range)).toEqual({ amount })
})

test.each([
  ['1,234', 'Write 1234 or 1.23: this could be either.'],
  ['1.234', 'Write 1234 or 1.23: this could be either.'],
  ['12,34,5', 'Write an amount such as 1234.50.'],
  ['-5', 'Write an amount such as 1234.50.'],
  ['a lot', 'Write an amount such as 1234.50.'],
  ['10.000,01', 'Write at most $10000.'],
])('%s is asked about', (text, question) => {
  expect(readMoney(text, range)).toEqual({ question })
})

test('amounts in steps go to the nearest one', () => {
  const range = { min: 20, max: 500, step: 20 }
  expect(readMoney('30', range)).toEqual({ amount: 40 })
  expect(readMoney('30.50', range)).toEqual({ question: 'Write whole dollars.' })
})
