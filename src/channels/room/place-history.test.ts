import { afterEach, expect, test, vi } from 'vitest'
import type { Message, Row } from '#modules/message/data.ts'
import type { ViewState } from '#src/records/view.ts'
import type { HistoryPage } from './loaded-rows.ts'
import { createPlaceHistory } from './place-history.ts'

const rows = (from: number, to: number): Row[] =>
  Array.from({ length: to - from + 1 }, (_, index) => ({
    type: 'record',
    kind: 'ask',
    id: String(from + index),
    at: new Date((from + index) * 1000).toISOString(),
  }))

/** A place of so many rows, whose newest page holds ten. */
function openPlace(count: number) {
  const pageBefore = (end: number, limit: number): HistoryPage => {
    const start = Math.max(0, end - limit)
    return { items: rows(start + 1, end), ...(start > 0 && { next: String(start) }) }
  }
  let state: ViewState<HistoryPage> = { status: 'ready', data: pageBefore(count, 10) }
  const readBefore = vi.fn(async (cursor: string, limit: number) => pageBefore(Number(cursor), limit))
  const history = createPlaceHistory({
    newest: { subscribe: () => () => {}, getSnapshot: () => state, isReading: () => isReading },
    readBefore,
    readMessage: () => Promise.reject(new Error('Nobody answers')),
  })
  let isReading = false
  const range = () => {
    const shown = history.getSnapshot()?.rows.map(row => (row.type === 'record' ? Number(row.id) : 0)) ?? []
    return [shown[0], shown.at(-1), shown.length]
  }
  return {
    history,
    readBefore,
    range,
    /** Reads the newest page; more may have happened since it was asked for. */
    grow: (to: number, isBehind = false) => {
      isReading = isBehind
      state = { status: 'ready', data: pageBefore(to, 10) }
    },
  }
}

/** Who has just come would begin with the newest messages. */
const waitMinute = () => vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 60_000)
afterEach(() => vi.restoreAllMocks())

test('after a long absence what was read stays, with all that was said since', async () => {
  const { range, grow } = openPlace(1000)
  waitMinute()
  expect(range()).toEqual([991, 1000, 10])
  grow(1080)
  expect(range()).toEqual([991, 1000, 10])
  grow(1083)
  range()
  await expect.poll(range).toEqual([871, 1083, 213])
  // More than one read can bring: the history begins anew.
  grow(5000)
  range()
  await expect.poll(range).toEqual([4791, 5000, 210])
})

test('a failed read is tried again, and one is enough for all who ask', async () => {
  const { history, range, readBefore } = openPlace(300)
  range()
  readBefore.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const { signal } = new AbortController()
  await Promise.all([history.loadOlder(signal), history.loadOlder(signal)])
  expect(range()).toEqual([191, 300, 110])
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

test('a new message shows before it is read, but hides no gap before it', async () => {
  const { history, range, grow } = openPlace(1000)
  const texts = () => history.getSnapshot()?.rows.flatMap(row => (row.type === 'message' ? [row.message.text] : []))
  range()
  history.hear(said)
  expect(texts()).toEqual(['Hello'])
  history.take({ ...said, text: 'Hello all' })
  await history.loadOlder(new AbortController().signal)
  expect([texts(), range()]).toEqual([['Hello all'], [891, 0, 111]])
  history.drop('m1')
  expect(texts()).toEqual([])

  waitMinute()
  history.hear(said)
  grow(1080)
  range()
  await expect.poll(range).toEqual([871, 1080, 210])
})

test('a page that was asked for earlier takes back nothing that was heard since', () => {
  const { history, grow } = openPlace(1000)
  const texts = () => history.getSnapshot()?.rows.flatMap(row => (row.type === 'message' ? [row.message.text] : []))
  const late = { ...said, at: new Date(1_002_000).toISOString() }
  texts()
  history.hear(late)
  history.take({ ...late, text: 'Hello all' })
  grow(1001, true)
  expect(texts()).toEqual(['Hello all'])
  grow(1002)
  expect(texts()).toEqual([])
})

test('what one does to a message shows over what is heard of it, and leaves what others did', () => {
  const { history } = openPlace(1000)
  const text = () => history.find('m1')?.text
  history.getSnapshot()
  history.hear({ ...said, text: 'a' })
  const end = history.show('m1', known => ({ ...known, text: `${known.text}!` }))
  history.take({ ...said, text: 'b' })
  expect(text()).toBe('b!')
  end()
  expect(text()).toBe('b')
})
