import { expect, test } from 'vitest'
import { cardBrief, threadMoves, titleOfFork } from './thread-menu.ts'

test.each([
  ['working', 'Open, Rename, Fork, Set aside, Stop, Resolve, Delete'],
  ['failed', 'Open, Rename, Fork, Reopen, Delete'],
  [undefined, 'Open, Rename, Fork, Resolve, Delete'],
] as const)('a thread that is %s can be moved on', (state, labels) =>
  expect(
    threadMoves(state)
      .map(({ label }) => label)
      .join(', '),
  ).toBe(labels),
)

test('what is written for a thread fits into it', () => {
  expect(titleOfFork('Sort it')).toBe('Sort it (fork)')
  expect(titleOfFork('t'.repeat(200))).toHaveLength(200)
  expect(cardBrief({ id: 'c1', title: 'Sort it', intent: ' Order ', body: ' ' })).toBe(
    'Work on card "Sort it" (card id: c1). Keep this card updated as you work.\n\nAim: Order',
  )
  expect(cardBrief({ id: 'c1', title: 'Sort it', body: 'b'.repeat(20_000) })).toHaveLength(20_000)
})
