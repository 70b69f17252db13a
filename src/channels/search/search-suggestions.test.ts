import { expect, test } from 'vitest'
import { lastWordOf, searchSuggestions, withSuggestion } from './search-suggestions.ts'

const people = ['reviewer', 'Rosa', 'Mara Lindqvist', ...Array.from({ length: 9 }, (_, index) => `guest${index}`)]
const suggest = (text: string) => {
  const { heading, items } = searchSuggestions(text, lastWordOf(text), people, ['general', 'random talk'])
  return [heading, items.map(({ value }) => value).join(' ')]
}

test.each([
  ['', 'Search options', 'from: mentions: has: in: before: after: during:'],
  ['launch f', 'Search options', 'from:'],
  ['launch ', 'Search options', ''],
  ['xfrom:', 'Search options', ''],
  ['FROM:@r', 'From user', 'from:reviewer from:Rosa'],
  ['from:rosa', 'From user', ''],
  [
    'from:g',
    'From user',
    'from:guest0 from:guest1 from:guest2 from:guest3 from:guest4 from:guest5 from:guest6 from:guest7',
  ],
  ['mentions:mara', 'Mentions user', ''],
  ['in:', 'In channel', 'in:general'],
  ['has:', 'Message contains', 'has:link has:file has:image has:gif'],
  ['before:t', 'Before', 'before:today'],
])('%j: %s', (text, heading, values) => expect(suggest(text)).toEqual([heading, values]))

test('any day can be named', () => {
  const [, , week] = searchSuggestions('during:', 'during:', [], []).items
  expect(week).toMatchObject({ value: expect.stringMatching(/^during:\d{4}-\d\d-\d\d$/), hint: 'or any YYYY-MM-DD' })
})

test.each([
  ['launch fr', 'from:', 'launch from:'],
  ['launch from:r', 'from:rosa', 'launch from:rosa '],
])('%j with %s is %j', (text, value, next) => expect(withSuggestion(text, value)).toBe(next))
