import { expect, test } from 'vitest'
import type { Row } from '#modules/message/data.ts'
import { UNKNOWN_CURSOR } from '#src/backend/recent-message.ts'
import {
  type HistoryPage,
  type LoadedRows,
  missingBefore,
  withMessage,
  withoutMessage,
  withPage,
} from './loaded-rows.ts'

const row = (number: number, text = ''): Extract<Row, { type: 'message' }> => ({
  type: 'message',
  message: {
    id: `m${number}`,
    placeId: 'channel:c1',
    author: { kind: 'person', id: 'ana' },
    authorName: 'ana',
    kind: 'text',
    text,
    at: new Date(number * 1000).toISOString(),
    attachments: [],
    reactions: [],
  },
})
const rows = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => row(from + index))
const page = (from: number, to: number): HistoryPage => ({
  items: rows(from, to),
  ...(from > 1 && { next: `before ${from}` }),
})
/** Rows are missing where there is an ellipsis. */
const shown = ({ rows: loaded, missing }: LoadedRows) =>
  loaded
    .flatMap(known => (known.type === 'message' ? known.message.id : []))
    .map(id => (missing.has(id) ? `… ${id}` : id))
    .join(' ')
const open = (from: number, to: number) => withPage({ rows: [], missing: new Map() }, page(from, to))
const from10 = open(10, 13)
const withGap = withPage(from10, page(18, 20))
const unknown = withPage({ rows: [], missing: new Map() }, { items: rows(10, 13), next: UNKNOWN_CURSOR })

test.each<[string, LoadedRows, HistoryPage, string | undefined, string]>([
  ['a newer page keeps what it pushes out', from10, page(12, 15), undefined, '… m10 m11 m12 m13 m14 m15'],
  ['what was read stays before a gap', from10, page(15, 17), undefined, '… m10 m11 m12 m13 … m15 m16 m17'],
  ['a removed message lets an older one in', from10, page(9, 12), undefined, '… m9 m10 m11 m12'],
  ['a page with the first message is all there is', from10, page(1, 3), undefined, 'm1 m2 m3'],
  ['an older page comes first', from10, page(8, 9), 'm10', '… m8 m9 m10 m11 m12 m13'],
  ['a gap closes from its end', withGap, page(16, 17), 'm18', '… m10 m11 m12 m13 … m16 m17 m18 m19 m20'],
  ['a gap is closed', withGap, page(12, 17), 'm18', '… m10 m11 m12 m13 m14 m15 m16 m17 m18 m19 m20'],
  ['the newest page moves into a gap', withGap, page(17, 19), undefined, '… m10 m11 m12 m13 … m17 m18 m19'],
  ['the newest page stays behind a gap', withGap, page(19, 21), undefined, '… m10 m11 m12 m13 … m18 m19 m20 m21'],
  [
    'what came without a cursor is reached from behind',
    unknown,
    page(12, 15),
    undefined,
    '… m10 m11 … m12 m13 m14 m15',
  ],
  ['a row has gone since rows before it were asked for', from10, page(8, 9), 'm7', '… m10 m11 m12 m13'],
])('%s', (_, loaded, read, before, expected) => expect(shown(withPage(loaded, read, before))).toBe(expected))

test('a page that names no cursor takes nothing from what is known', () => {
  const older = withPage(from10, page(5, 9), 'm10')
  const { missing } = withPage(from10, { items: rows(10, 13), next: UNKNOWN_CURSOR })
  expect([...missing]).toEqual([['m10', 'before 10']])
  expect(shown(withPage(older, { items: rows(11, 14), next: UNKNOWN_CURSOR }))).toBe(
    '… m5 m6 m7 m8 m9 m10 m11 m12 m13 m14',
  )
})

test('rows that say the same stay the same', () => {
  const next = withPage(from10, { items: [...rows(10, 12), row(13, 'changed')], next: 'before 10' })
  expect(next.rows.map((known, index) => known === from10.rows[index])).toEqual([true, true, true, false])
})

test('changes reach older rows too', () => {
  const loaded = withPage(from10, page(5, 9), 'm10')
  const edited = withMessage(loaded, row(6, 'New').message)
  expect(edited.rows[1]).toEqual(row(6, 'New'))
  const removed = withoutMessage(edited, 'm6')
  expect(shown(removed)).toBe('… m5 m7 m8 m9 m10 m11 m12 m13')
  expect(shown(withMessage(removed, row(6).message))).toBe(shown(loaded))
  // They belong to pages that aren't loaded.
  expect(withMessage(loaded, row(2).message)).toBe(loaded)
  expect(withMessage(withGap, row(15).message)).toBe(withGap)
  expect(shown(withoutMessage(withGap, 'm18'))).toBe('… m10 m11 m12 m13 … m19 m20')
})

test.each([
  ['enough is there', 12, 2, undefined],
  ['more is wanted than is there', 12, 3, 'm10'],
  ['the time lies in a gap', 16, 2, 'm18'],
  ['a gap lies on the way', 20, 5, 'm18'],
  ['the gap lies further up', 20, 2, undefined],
])('where to read on when %s', (_, second, older, expected) =>
  expect(missingBefore(withGap, second * 1000, older)).toBe(expected),
)
