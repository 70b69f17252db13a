import { expect, test } from 'vitest'
import { sortByOrder } from './list-choices.ts'
import { type ListStep, stepEntry } from './list-steps.ts'

/** Entries by their letters; capitals are enabled. */
const entriesOf = (letters: string) =>
  Array.from(letters, letter => ({ key: letter, disabled: letter !== letter.toUpperCase() }))

type Case = { in: string; at: string | null; step: ListStep; loop?: boolean; to: string | undefined }
const cases: readonly Case[] = [
  { in: 'aBc', at: 'B', step: 1, to: 'B' },
  { in: 'aBc', at: 'B', step: -1, to: 'B' },
  { in: 'aBc', at: 'B', step: 1, loop: true, to: 'B' },
  { in: 'aBc', at: null, step: 'last', to: 'B' },
  { in: 'AbCD', at: 'A', step: 1, to: 'C' },
  { in: 'AbCD', at: 'D', step: 1, loop: true, to: 'A' },
  { in: 'AbCD', at: 'A', step: -1, loop: true, to: 'D' },
  { in: 'AbCd', at: null, step: -1, to: 'C' },
  { in: 'AbCd', at: 'gone', step: 1, to: 'A' },
  { in: 'AbCD', at: 'b', step: 1, to: 'C' },
  { in: 'AbCD', at: 'b', step: -1, to: 'A' },
  { in: 'AbCd', at: 'd', step: 1, to: 'd' },
  { in: 'AbCd', at: 'd', step: 1, loop: true, to: 'A' },
  { in: 'aBcD', at: 'a', step: -1, loop: true, to: 'D' },
  { in: 'ABcDEFGHIJKLM', at: 'A', step: 10, to: 'L' },
  { in: 'ABcDEFGHIJKLM', at: 'D', step: 10, to: 'M' },
  { in: 'ABcDEFGHIJKLM', at: 'c', step: 2, to: 'E' },
  { in: 'ABcDEFGHIJKLM', at: 'c', step: -2, to: 'A' },
  { in: 'abc', at: 'b', step: 1, loop: true, to: undefined },
  { in: '', at: null, step: 'first', to: undefined },
]
test.each(cases)('in $in a step of $step from $at leads to $to', ({ in: letters, at, step, loop = false, to }) => {
  expect(stepEntry(entriesOf(letters), at, step, { loop, skipDisabled: true })?.key).toBe(to)
})

test('disabled entries count where they are not skipped', () => {
  const step = (from: string, by: number, loop: boolean) =>
    stepEntry(entriesOf('aBc'), from, by, { loop, skipDisabled: false })?.key
  expect([step('B', 1, false), step('c', 1, false), step('c', 1, true)]).toEqual(['c', 'c', 'a'])
})

test('sorts by an order, strangers last', () => {
  expect(sortByOrder(['x', 'c', 'y', 'a'], ['a', 'b', 'c'])).toEqual(['a', 'c', 'x', 'y'])
})
