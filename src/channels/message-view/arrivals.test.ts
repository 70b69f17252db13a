import { expect, test } from 'vitest'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { firstArrivals, nextArrivals, withoutMention } from './arrivals.ts'

const row = (at: number, own: Partial<RowMessage> = {}): RowMessage => ({
  id: `m${at}`,
  author: { name: 'Ana' },
  authorId: 'ana',
  at,
  text: '',
  ...own,
})
const embeds = [{ url: 'https://tidepool.example' }]

test('new and own messages arrive, older ones that are loaded do not', () => {
  const opened = firstArrivals('c1', [row(10), row(11, { embeds })])
  expect([opened.arrived.size, opened.previewsArrived.size]).toEqual([0, 0])
  const older = nextArrivals(opened, [row(1, { mentionsMe: true }), row(10, { embeds }), row(11, { embeds })])
  expect([[...older.arrived], [...older.previewsArrived], [...older.mentions]]).toEqual([[], ['m10'], []])

  const own = row(5, { id: 'out:1', outgoing: 'sending' })
  const newer = nextArrivals(older, [row(10), row(11), row(12, { mentionsMe: true }), own])
  expect([[...newer.arrived], [...newer.mentions]]).toEqual([['m12', 'out:1'], ['m12']])
  // Its row stays when it is stored.
  const stored = nextArrivals(newer, [row(10), row(11), row(12), row(13, { rowKey: 'out:1' })])
  expect(stored.arrived).toBe(newer.arrived)
  expect([...withoutMention(stored, 'm12').mentions]).toEqual([])
})

test('mentions wait from the first unread message on', () => {
  const messages = [row(1, { mentionsMe: true }), row(2, { mentionsMe: true }), row(3)]
  expect([...firstArrivals('c1', messages, 2).mentions]).toEqual(['m2'])
  expect([...firstArrivals('c1', messages).mentions]).toEqual([])
})
