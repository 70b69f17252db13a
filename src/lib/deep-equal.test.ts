import { expect, test } from 'vitest'
import { deepEqual } from './deep-equal.ts'

const nested = (depth: number): unknown => (depth === 0 ? 1 : { inner: nested(depth - 1) })

test.each([
  [NaN, NaN, true],
  [[1], [1], true],
  [[1], [2], false],
  [{ a: 1 }, { a: 1, b: undefined }, false],
  [{ a: undefined }, { b: undefined }, false],
  [new Date(5), new Date(5), true],
  [new Date(5), {}, false],
  [new Map(), new Map(), false],
  [{}, [], false],
  [nested(13), nested(13), true],
  [nested(14), nested(14), false],
])('%j and %j look the same: %s', (a, b, same) => expect(deepEqual(a, b)).toBe(same))
