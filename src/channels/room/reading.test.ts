import { expect, test } from 'vitest'
import { nextReading, type Reading, type ReadingNews } from './reading.ts'

const drawn = (now: Partial<Extract<ReadingNews, { type: 'drawn' }>> = {}): ReadingNews => ({
  type: 'drawn',
  placeId: 'channel:c1',
  isWatched: true,
  lastId: 'm2',
  ...now,
})
const unread = drawn({ unreadAt: '12:02' })
const away = drawn({ isWatched: false, unreadAt: '12:02' })
const counted: ReadingNews = { type: 'counted', lastId: 'm2', at: '12:02' }
const marked = (readThrough: string): ReadingNews => ({ type: 'marked', readThrough })
const keep: ReadingNews = { type: 'kept unread' }

test.each<[string, boolean, readonly ReadingNews[]]>([
  ['an unread place that is looked at', true, [unread]],
  ['a place marked unread here', false, [keep]],
  ['… once it is listed, and when somebody comes back', false, [keep, drawn(), unread, away, unread]],
  ['… until it is read in another window', true, [keep, unread, drawn()]],
  ['… until that fails', true, [keep, { type: 'let go' }]],
  ['… until another place is open', true, [keep, drawn({ placeId: 'channel:c2' }), unread]],
  ['a place marked unread in another window', false, [counted, marked('12:01'), unread]],
  ['… when more is said', false, [counted, marked('12:01'), unread, drawn({ lastId: 'm3', unreadAt: '12:03' })]],
  ['… until somebody looks anew', true, [counted, marked('12:01'), unread, away, unread]],
  ['a new message', true, [counted, marked('12:02'), drawn({ lastId: 'm3', unreadAt: '12:03' })]],
  [
    'a place that an own answer makes unread',
    true,
    [counted, marked('12:01'), drawn({ lastId: 'm3', unreadAt: '12:02' })],
  ],
])('%s is read: %s', (_, isRead, news) => {
  const reading = [drawn(), ...news].reduce<Reading>(nextReading, {})
  expect(reading.kept === undefined).toBe(isRead)
})

test('nothing changes when a place is drawn again', () => {
  for (const last of [drawn(), unread, away]) {
    const reading = [drawn(), counted, keep, last, last].reduce<Reading>(nextReading, {})
    expect(nextReading(reading, last)).toBe(reading)
  }
})
