import { expect, test } from 'vitest'
import { lineDiff } from './line-diff.ts'

test.each([
  ['a\nb\nc', 'a\r\nB\nc', ['context 1 a', 'removed 2 b', 'added 2 B', 'context 3 c'], 1, 1],
  ['a\nb', 'a\nb', ['context 1 a', 'context 2 b'], 0, 0],
  ['', 'a', ['added 1 a'], 1, 0],
  ['x', 'x\n', ['context 1 x', 'added 2 '], 1, 0],
  ['a\na', 'a', ['context 1 a', 'removed 2 a'], 0, 1],
])('%j becomes %j', (old, next, rows, additions, deletions) => {
  const diff = lineDiff(old, next)
  expect(diff.rows.map(({ kind, number, text }) => `${kind} ${number} ${text}`)).toEqual(rows)
  expect(diff).toMatchObject({ additions, deletions })
})
