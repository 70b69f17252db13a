import { expect, test } from 'vitest'
import { picksAfterVote, pollShares, type PollView, withPicks } from './poll-view.ts'

/** Written as counts, those of this person's picks with a `*`. */
const poll = (text: string, voters: number, multi = false): PollView => ({
  answers: text.split(' ').map(part => ({ text: '', count: Number.parseInt(part), mine: part.endsWith('*') })),
  multi,
  closed: false,
  voters,
})

test.each([
  ['moves the only vote', poll('2* 1', 3), 1, poll('1 2*', 3)],
  ['takes a vote back', poll('1 2*', 3), 1, poll('1 1', 2)],
  ['adds a first vote', poll('0 0', 0), 0, poll('1* 0', 1)],
  ['adds a second pick', poll('2* 1', 2, true), 1, poll('2* 2*', 2, true)],
  ['takes the last of several back', poll('2* 1', 2, true), 0, poll('1 1', 1, true)],
])('a click %s', (_, before, answer, after) => {
  expect(withPicks(before, picksAfterVote(before, answer))).toEqual(after)
})

test('shares are rounded, and nothing where nobody voted', () => {
  expect(pollShares(poll('1 1 1', 3))).toEqual([33, 33, 33])
  expect(pollShares(poll('0 0', 0))).toEqual([0, 0])
})
