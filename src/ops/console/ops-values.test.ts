import { expect, test } from 'vitest'
import { numberFlag, opsAgo, roundToStep } from './ops-values.ts'

const SECOND = 1000
const HOUR = 3600 * SECOND

test.each([
  [-HOUR, 'just now'],
  [59 * SECOND, 'just now'],
  [60 * SECOND, '1m ago'],
  [1.5 * HOUR, '1h ago'],
  [47 * HOUR, '1d ago'],
])('%i ms ago is "%s"', (age, text) => expect(opsAgo(0, age)).toBe(text))

test('a flag counts as a number only when it is one', () => {
  const flags = [{ key: 'cap', value: '60' }]
  expect(numberFlag(flags, 'cap', 50)).toBe(50)
})

test('steps add up without a rest', () => expect(roundToStep(0.2 + 0.1, 0.1)).toBe(0.3))
