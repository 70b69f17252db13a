import { expect, test } from 'vitest'
import { createUndoHistory } from './undo-history.ts'

test('quick edits of one group are undone together', () => {
  const history = createUndoHistory('')
  const type = (text: string, time: number) => history.record(text, { group: 'insert', time })
  type('a', 0)
  type('ab', 200)
  type('abc', 400)
  type('abcd', 1000)
  history.seal()
  type('abcde', 1100)
  history.record('', { time: 1200 })
  type('f', 1300)
  const undone = Array.from({ length: 6 }, () => history.undo())
  expect(undone).toEqual(['', 'abcde', 'abcd', 'abc', '', undefined])
  expect(history.redo()).toBe('abc')
  type('x', 1301)
  expect([history.canUndo(), history.canRedo(), history.undo()]).toEqual([true, false, 'abc'])
})

test('the oldest steps are forgotten', () => {
  const history = createUndoHistory(0, () => ({ limit: 2 }))
  for (const state of [1, 2, 3, 4]) history.record(state)
  expect([history.undo(), history.undo(), history.undo()]).toEqual([3, 2, undefined])
})
