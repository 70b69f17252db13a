import { afterEach, expect, test, vi } from 'vitest'
import type { Message, Row } from '#modules/message/data.ts'
import { UNKNOWN_CURSOR } from '#src/backend/recent-message.ts'
import { createListeners, type Stop } from '#src/lib/listeners.ts'
import type { ViewState } from '#src/records/view.ts'
import type { HistoryPage } from './loaded-rows.ts'
import { createPlaceHistory, type PlaceHistory } from './place-history.ts'

const rows = (from: number, to: number): Row[] =>
  Array.from({ length: to - from + 1 }, (_, index) => ({
    type: 'record',
    kind: 'ask',
    id: String(from + index),
    at: new Date((from + index) * 1000).toISOString(),
  }))

/** A place of so many rows, whose newest page holds ten. At first it may name another cursor. */
function openPlace(count: number, named: Pick<HistoryPage, 'next'> = {}) {
  const pageBefore = (end: number, limit: number): HistoryPage => {
    const start = Math.max(0, end - limit)
    return { items: rows(start + 1, end), ...(start > 0 && { next: String(start) }) }
  }
  let state: ViewState<HistoryPage> = { status: 'ready', data: { ...pageBefore(count, 10), ...named } }
  let isReading = false
  const followers = createListeners()
  const readBefore = vi.fn(async (cursor: string, limit: number) => pageBefore(Number(cursor), limit))
  const open = () => {
    const history = createPlaceHistory({
      newest: {
        subscribe: followers.add,
        getSnapshot: () => state,
        isReading: () => isReading,
        refresh: async () => {},
      },
      readBefore,
      readMessage: () => Promise.reject(new Error('Nobody answers')),
    })
    stops.push(history.subscribe(() => {}))
    return history
  }
  const history = open()
  const range = () => {
    const shown = history.getSnapshot()?.rows.map(row => (row.type === 'record' ? Number(row.id) : 0)) ?? []
    return [shown[0], shown.at(-1), shown.length]
  }
  return {
    history,
    open,
    readBefore,
    range,
    /** Reads the newest page; more may have happened since it was asked for. */
    grow: async (to: number, isBehind = false) => {
      await Promise.resolve()
      isReading = isBehind
      state = { status: 'ready', data: pageBefore(to, 10) }
      followers.tell()
    },
  }
}

const stops: Stop[] = []
afterEach(() => stops.splice(0).forEach(stop => stop()))

test('after an absence what was read stays, and what was said since is read when somebody comes near', async () => {
  const { history, range, grow } = openPlace(1000)
  await grow(1400)
  expect(range()).toEqual([991, 1400, 20])
  history.load('ask:1391', 200)
  await expect.poll(range).toEqual([991, 1400, 220])
  history.load('ask:1191', 200)
  await expect.poll(range).toEqual([991, 1400, 410])
})

test.each([UNKNOWN_CURSOR, undefined])('what came with the start hides nothing from before it (%j)', async next => {
  const { history, range, grow, readBefore } = openPlace(1000, { next })
  history.load()
  expect(readBefore).not.toHaveBeenCalled()
  await grow(1003)
  expect(range()).toEqual([991, 1003, 13])
  history.load()
  await expect.poll(range).toEqual([894, 1003, 110])
})

test('a failed read is tried again, and one is enough for all who ask', async () => {
  const { history, range, readBefore } = openPlace(300)
  readBefore.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  history.load()
  history.load()
  await expect.poll(range, { timeout: 3000 }).toEqual([191, 300, 110])
  expect(readBefore).toHaveBeenCalledTimes(2)
})

const said: Message = {
  id: 'm1',
  placeId: 'channel:c1',
  author: { kind: 'person', id: 'ana' },
  authorName: 'ana',
  kind: 'text',
  text: 'Hello',
  at: new Date(1_080_000).toISOString(),
  attachments: [],
  reactions: [],
}

const textsOf = ({ getSnapshot }: PlaceHistory) =>
  getSnapshot()?.rows.flatMap(row => (row.type === 'message' ? [row.message.text] : []))

test('a new message shows before it is read, also to who has left and come back', async () => {
  const { history, open, range, grow } = openPlace(1000)
  history.hear(said)
  history.take({ ...said, text: 'Hello all' })
  history.load()
  await expect.poll(range).toEqual([891, 0, 111])
  expect([textsOf(history), textsOf(open())]).toEqual([['Hello all'], ['Hello all']])
  history.drop('m1')
  expect([textsOf(history), textsOf(open())]).toEqual([[], []])

  history.hear(said)
  await grow(1080)
  expect(textsOf(open())).toEqual([])
})

test('a page that was asked for earlier takes back nothing that was heard since', async () => {
  const { history, grow } = openPlace(1000)
  const late = { ...said, at: new Date(1_002_000).toISOString() }
  history.hear(late)
  history.take({ ...late, text: 'Hello all' })
  await grow(1001, true)
  expect(textsOf(history)).toEqual(['Hello all'])
  await grow(1002)
  expect(textsOf(history)).toEqual([])
})

test('what one does to a message shows over what is heard of it, and leaves what others did', () => {
  const { history } = openPlace(1000)
  const text = () => history.find('m1')?.text
  history.hear({ ...said, text: 'a' })
  const end = history.show('m1', known => ({ ...known, text: `${known.text}!` }))
  history.take({ ...said, text: 'b' })
  expect(text()).toBe('b!')
  end()
  expect(text()).toBe('b')
})
