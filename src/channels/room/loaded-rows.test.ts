import { expect, test } from 'vitest'
import type { Row } from '#modules/message/data.ts'
import { type LoadedRows, withMessage, withNewestPage, withoutMessage, withOlderPage } from './loaded-rows.ts'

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
const shown = ({ rows: loaded, next }: LoadedRows) => {
  const ids = loaded.map(known => (known.type === 'message' ? known.message.id : known.id))
  return `${ids.join(' ')}${next === undefined ? '' : ` … ${next}`}`
}
const from10: LoadedRows = { rows: rows(10, 13), next: 'before 10' }

test.each([
  [
    'a newer page keeps what it pushes out',
    { items: rows(12, 15), next: 'before 12' },
    'm10 m11 m12 m13 m14 m15 … before 10',
  ],
  ['rows beyond a gap go', { items: rows(15, 17), next: 'before 15' }, 'm15 m16 m17 … before 15'],
  ['a removed message lets an older one in', { items: rows(9, 12), next: 'before 9' }, 'm9 m10 m11 m12 … before 9'],
  ['a page with the first message is all there is', { items: rows(1, 3) }, 'm1 m2 m3'],
])('%s', (_, page, expected) => expect(shown(withNewestPage(from10, page))).toBe(expected))

test('rows that say the same stay the same', () => {
  const next = withNewestPage(from10, { items: [...rows(10, 12), row(13, 'changed')], next: 'before 10' })
  expect(next.rows.map((known, index) => known === from10.rows[index])).toEqual([true, true, true, false])
})

test('changes reach older rows too', () => {
  const loaded = withOlderPage(from10, { items: rows(5, 9), next: 'before 5' })
  expect(shown(loaded)).toBe('m5 m6 m7 m8 m9 m10 m11 m12 m13 … before 5')
  const edited = withMessage(loaded, row(6, 'New').message)
  expect(edited.rows[1]).toEqual(row(6, 'New'))
  const removed = withoutMessage(edited, 'm6')
  expect(shown(removed)).toBe('m5 m7 m8 m9 m10 m11 m12 m13 … before 5')
  expect(shown(withMessage(removed, row(6).message))).toBe(shown(loaded))
  // It belongs to a page that isn't loaded.
  expect(withMessage(loaded, row(2).message)).toBe(loaded)
})
