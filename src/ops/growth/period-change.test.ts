import { expect, test } from 'vitest'
import { periodChange } from './period-change.ts'

test.each([
  [12, 0, '12 new in window'],
  [0, 0, 'Flat vs prior period'],
  [1001, 1000, 'Flat vs prior period'],
  [15, 10, '+50% vs prior period'],
  [10, 15, '-33% vs prior period'],
])('%i after %i: %s', (current, prior, text) => expect(periodChange(current, prior)).toBe(text))
