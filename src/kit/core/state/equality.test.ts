import { expect, test } from 'vitest'
import { deepEqualValues } from './equality.ts'

const loop = () => {
  const list: unknown[] = []
  list.push(list)
  return list
}

test.each([
  ['lists that hold themselves', loop(), loop(), true],
  ['a key more, without a value', { a: 1 }, { a: 1, b: undefined }, false],
  ['the same keys under other names', { a: undefined }, { b: undefined }, false],
  ['nested values', { a: [{ b: Number.NaN }] }, { a: [{ b: Number.NaN }] }, true],
  ['objects that aren’t plain', new Date(0), new Date(0), false],
  ['a list and an object', [], {}, false],
])('%s', (_, a, b, expected) => {
  expect(deepEqualValues(a, b)).toBe(expected)
})
