import { expect, test } from 'vitest'
import { addableProjectViews, parseAddedViews, visibleProjectViews } from './project-views.ts'

const nothing = { board: false, infrastructure: false, pullRequests: false, outputs: false }

test.each([
  ['an empty project', 'overview', nothing, [], 'overview'],
  ['a route that opens one', 'scheduled', nothing, [], 'overview scheduled'],
  ['cards and an added view', 'chat', { ...nothing, board: true }, ['outputs'], 'overview tickets outputs'],
  ['one that is still loading', 'overview', undefined, ['outputs'], 'overview outputs'],
  ['infrastructure', 'overview', { ...nothing, infrastructure: true }, [], 'overview infrastructure'],
] as const)('%s shows its tabs', (_, current, contents, added, expected) =>
  expect(
    visibleProjectViews(current, contents, added)
      .map(({ view }) => view)
      .join(' '),
  ).toBe(expected),
)

test('what shows already isn’t offered', () => {
  const offered = addableProjectViews({ ...nothing, board: true, infrastructure: true }, ['scheduled'])
  expect(offered.map(({ label }) => label)).toEqual(['Pull requests', 'Library'])
})

test('only views that can be added are read back', () => {
  expect(parseAddedViews('overview,scheduled,infrastructure,,tickets,old')).toEqual(['scheduled', 'tickets'])
})
