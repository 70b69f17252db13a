import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { followDurableJsonStream, type JsonStreamOptions } from './durable-json-stream.ts'
import { streamServer, until } from './testing/stream-server.ts'

type Options = JsonStreamOptions<readonly unknown[]>

let server: Awaited<ReturnType<typeof streamServer>>
let controller: AbortController
const kept = new Map<string, unknown>()
const persistence = {
  getMeta: async (key: string) => (kept.has(key) ? { value: kept.get(key) } : undefined),
  setMeta: async (key: string, value: unknown) => void kept.set(key, value),
}

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  server = await streamServer()
  controller = new AbortController()
})
afterEach(() => {
  controller.abort()
  server.stop()
  kept.clear()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Collects the items, but for those that are 0. */
function follow(options: Partial<Options> = {}) {
  const states: (readonly unknown[])[] = []
  const end = followDurableJsonStream<readonly unknown[]>({
    url: `${server.url}/s`,
    key: 'k',
    initialState: [],
    reduce: (state, item) => (item === 0 ? state : [...state, item]),
    onState: state => states.push(state),
    signal: controller.signal,
    persistence,
    ...options,
  })
  return { states, end }
}

test('each new state is told, and the next reader goes on from the snapshot', async () => {
  server.publish('/s', 1, 0, 2)
  const { states, end } = follow()
  await until(() => server.followed().length === 1)
  expect(states).toEqual([[1], [1, 2]])
  expect(Object.fromEntries(kept)).toEqual({ 'json-stream:k': { offset: '3', state: [1, 2] } })
  controller.abort()
  await end

  controller = new AbortController()
  const next = follow()
  await until(() => next.states.length === 1)
  server.publish('/s', 0)
  await eventually(() => expect(kept.get('json-stream:k')).toEqual({ offset: '4', state: [1, 2] }))
  await until(() => server.followed().length === 1)
  server.close('/s')
  await next.end
  expect(next.states).toEqual([[1, 2]])
  expect(server.asked.filter(({ live }) => !live).map(({ offset }) => offset)).toEqual(['-1', '3'])
})

test('a reader that ends in the middle of a batch loses nothing of it', async () => {
  server.publish('/s', 1, 2, 3)
  await follow({ onState: () => controller.abort() }).end
  expect(kept.size).toBe(0)
})

test.each([{ persist: false }, { key: undefined }, { persistence: undefined }])(
  'nothing is kept with %o',
  async options => {
    kept.set('json-stream:k', { offset: '1', state: ['old'] })
    server.publish('/s', 1)
    const { states } = follow(options)
    await until(() => states.length === 1)
    expect(server.asked[0]).toMatchObject({ offset: '-1' })
    expect(kept.get('json-stream:k')).toEqual({ offset: '1', state: ['old'] })
  },
)

test('an item that cannot be folded is left out', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  server.publish('/s', 1, 'bad', 3)
  const { states } = follow({
    reduce(state, item) {
      if (item === 'bad') throw new Error('bad item')
      return [...state, item]
    },
  })
  await until(() => server.followed().length === 1)
  expect(states.at(-1)).toEqual([1, 3])
})

test('a forgotten offset starts the state anew, and six in a row end the reader', async () => {
  kept.set('json-stream:k', { offset: '9', state: ['old'] })
  const onRefused = vi.fn()
  server.refuseNext(410, 410, 410, 410, 410, 410)
  const { states, end } = follow({ onRefused })
  await until(() => server.asked.length === 6)
  await end
  expect(states).toEqual([['old'], [], [], [], [], [], []])
  expect(onRefused).not.toHaveBeenCalled()
})

test('a lost stream goes on where it stopped, a refused one ends', async () => {
  server.publish('/s', 1)
  const onRefused = vi.fn()
  const { states, end } = follow({ onRefused })
  await until(() => server.followed().length === 1)
  server.refusePolls('/s', 404)
  await until(() => server.followed().length === 1)
  server.refusePolls('/s', 403)
  await end
  expect(states).toEqual([[1]])
  expect(onRefused.mock.calls).toEqual([[403]])
})
