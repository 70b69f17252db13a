import { expect, test } from 'vitest'
import { filterItems, matchScore, rankItems } from './filter-items.ts'
import { foldText } from './fold-text.ts'
import { fuzzyScore } from './fuzzy-score.ts'
import type { ListData, ListItem } from './list-data.ts'
import { canonicalLocale, localeOf } from './locale.ts'
import { matchRanges, splitMatches } from './match-text.ts'

const item = (label: string, ...keywords: string[]): ListItem => ({ value: label, label, keywords })

test.each([
  ['en', 'Café ÅØ ŒUVRE', 'cafe ao œuvre'],
  ['sv', 'Åsa', 'åsa'],
  ['tr', 'IŞIK İz', 'ışık iz'],
  ['en', 'İz ﬁ 𝐀', 'iz ﬁ 𝐀'],
])('folding in %s keeps the length: %s', (locale, text, folded) => {
  expect(foldText(locale).fold(text)).toBe(folded)
  expect(folded).toHaveLength(text.length)
})

test.each([
  ['café', 'e', 'contains', [[3, 4]]],
  ['  Apple', 'app', 'startsWith', [[2, 5]]],
  ['An apple', 'app', 'startsWith', []],
  ['reopen open', 'open', 'fuzzy', [[7, 11]]],
  ['reopen open', 'open', 'contains', [[2, 6]]],
  [
    'open recent file',
    'orf',
    'fuzzy',
    [
      [0, 1],
      [5, 6],
      [12, 13],
    ],
  ],
  [
    'open recent file',
    'ope f',
    'fuzzy',
    [
      [0, 3],
      [12, 13],
    ],
  ],
  ['Việt Nam'.normalize('NFD'), 'viet', 'contains', [[0, 6]]],
  ['Lê Việt Nam', 'Việt'.normalize('NFD'), 'contains', [[3, 7]]],
  ['abc', 'abd', 'fuzzy', []],
  ['abc', ' ', 'fuzzy', []],
] as const)('%j matches %j by %s at %j', (text, query, mode, ranges) => {
  expect(matchRanges(text, query, mode)).toEqual(ranges.map(([start, end]) => ({ start, end })))
})

test('cuts a text at its matches', () => {
  const segments = (text: string, query: string) =>
    splitMatches(text, matchRanges(text, query, 'contains')).map(({ text: piece, match }) =>
      match ? `[${piece}]` : piece,
    )
  expect(segments('Berlin', 'er')).toEqual(['B', '[er]', 'lin'])
  expect(segments('Berlin', 'in')).toEqual(['Berl', '[in]'])
  expect(segments('Berlin', 'x')).toEqual(['Berlin'])
})

const line = { type: 'separator' } as const
const group = (...items: string[]) => ({ type: 'group', label: 'Fruit', items }) as const

test('a name is found however its marks were typed', () => {
  for (const [label, query] of [
    ['Việt', 'Việt'.normalize('NFD')],
    ['Việt'.normalize('NFD'), 'viet'],
    ['한글'.normalize('NFD'), '한'],
  ] as const) {
    expect(matchScore(item(label), query, 'startsWith')).toBe(1)
    expect(fuzzyScore(item(label), query)).toBeGreaterThan(0.9)
  }
})

test('filtering keeps the shape of the list and tidies its separators', () => {
  const data: ListData = [line, 'Apple', line, line, 'Banana', group('Cherry'), group('Plum', 'Peach'), line]
  expect(filterItems(data, ' ', 'contains')).toBe(data)
  expect(filterItems(data, 'x', false)).toBe(data)
  expect(filterItems(data, 'a', 'contains')).toEqual(['Apple', line, 'Banana', group('Peach')])
  expect(filterItems(data, 'p', item => item.label === 'Plum')).toEqual([group('Plum')])
  expect(matchScore(item('Apple', 'fruit'), 'FRU', 'startsWith')).toBe(1)
  expect(matchScore(item('Apple'), 'pp', () => -3)).toBe(0)
})

test('ranking keeps the order and the separators unless a later match is better', () => {
  const byLength = ({ label }: ListItem) => label.length
  expect(rankItems(['four', line, 'six', group('is', 'was')], 'x', 'x', byLength)).toEqual([
    'four',
    line,
    'six',
    group('was', 'is'),
  ])
  const data: ListData = ['two', line, 'one', group('as', 'seven'), 'four']
  expect(filterItems(data, 'x', byLength, true)).toEqual([group('seven', 'as'), 'four', 'two', 'one'])
})

test.each([
  ['settings', 'settings', 1],
  ['settings', 'set', 0.93375],
  ['reset', 'set', 0.654],
  ['open settings', 'set', 0.7708],
  ['select text', 'stt', 0.2333],
  ['new window', 'nw', 0.2],
  ['new window', 'nx', 0],
])('%j scores for %j', (label, query, score) => {
  expect(fuzzyScore(item(label), query)).toBeCloseTo(score, 4)
  expect(fuzzyScore(item('-', label), query)).toBeCloseTo(score * 0.95, 4)
})

test('reads locales from tags of all kinds', () => {
  expect(['de_DE.UTF-8', 'sr@latin', 'EN-us', '', 'not a tag'].map(canonicalLocale)).toEqual([
    'de-DE',
    'sr',
    'en-US',
    undefined,
    undefined,
  ])
  expect(localeOf({ pageLocale: null })).toBe('en-US')
})
