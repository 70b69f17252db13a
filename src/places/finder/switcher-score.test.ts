import { expect, test } from 'vitest'
import { rankEntries, switcherScore } from './switcher-score.ts'

test.each([
  ['general', 1],
  ['gen', 0.9],
  ['#gen', 0.9],
  ['des', 0.3],
  ['gnl', 0.1],
  ['xyz', 0],
  ['#', 1],
  [' GENERAL ', 1],
  ['général', 1],
])('"%s" finds #general of Design with %f', (query, score) => {
  expect(switcherScore(query, ['general', 'Design'])).toBe(score)
})

test('a word within a name counts more than a part of one; equals stay in order', () => {
  expect(switcherScore('notes', ['release-notes'])).toBe(0.8)
  const entries = ['footnotes', 'release-notes', 'old.notes', 'notes'].map(name => ({ keywords: [name] }))
  const found = rankEntries(entries, 'notes').map(({ keywords }) => keywords[0])
  expect(found).toEqual(['notes', 'release-notes', 'old.notes', 'footnotes'])
  expect(rankEntries(entries, '')).toBe(entries)
})
