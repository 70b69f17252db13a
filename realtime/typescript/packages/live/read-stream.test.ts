import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { readStream, type StreamRequest } from './read-stream.ts'
import { streamServer, until } from './testing/stream-server.ts'
import { doubtConnections, findConnection, onDoubt, onTryAgain, tryAgain } from './try-again.ts'

let server: Awaited<ReturnType<typeof streamServer>>

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  findConnection() // another case may have lost it
  server = await streamServer()
})
afterEach(() => {
  server.stop()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

function read(signal: AbortSignal, options: Partial<StreamRequest> = {}) {
  const items: unknown[] = []
  const end = (async () => {
    const request = { url: `${server.url}/a`, offset: '-1', signal, ...options }
    for await (const batch of readStream(request)) items.push(...batch.items)
  })()
  return { items, end }
}

test('every item comes once, through cut connections and a busy backend, until the stream is closed', async () => {
  server.publish('/a', 1)
  server.refuseNext(0, 503, 429)
  const { items, end } = read(new AbortController().signal)
  await until(() => server.followed().length === 1)
  server.refuseNext(0)
  server.publish('/a', 2)
  await until(() => server.followed().length === 1)
  server.close('/a')
  await end
  expect(items).toEqual([1, 2])
})

test.each([401, 403, 404])('a gateway’s page with the status %i ends no stream', async status => {
  const send = vi.fn<typeof fetch>(fetch).mockResolvedValueOnce(new Response('<h1>Not here</h1>', { status }))
  server.publish('/a', 1)
  const controller = new AbortController()
  const { items, end } = read(controller.signal, { fetch: send })
  await until(() => items.length === 1)
  controller.abort()
  await end
})

test('an abort ends a poll, and a wait for the next try', async () => {
  for (const status of [[], [503]]) {
    const controller = new AbortController()
    const before = server.asked.length
    server.refuseNext(...status)
    const { end } = read(controller.signal)
    await eventually(() => expect(server.asked.length).toBeGreaterThan(before))
    controller.abort()
    await end
  }
})

test('who waits for the connection goes on as soon as it may be back', async () => {
  const noTimePasses = async (until: () => boolean) => {
    while (!until()) await new Promise(resolve => setImmediate(resolve))
  }
  const controller = new AbortController()
  const onAway = vi.fn()
  server.publish('/a', 1)
  server.refuseNext(0)
  const { items, end } = read(controller.signal, { onAway })
  await noTimePasses(() => onAway.mock.calls.length === 1)
  tryAgain()
  await noTimePasses(() => items.length === 1)
  controller.abort()
  await end
})

test('who waits for the connection also goes on when another stream is refused', async () => {
  const onBack = vi.fn()
  const stop = onTryAgain(onBack)
  const answers = [() => Promise.reject(new TypeError('cut')), async () => new Response('', { status: 403 })]
  const { end } = read(new AbortController().signal, { fetch: async () => answers.shift()!() })
  const refused = expect(end).rejects.toThrow('403')
  await vi.advanceTimersByTimeAsync(10_000)
  await refused
  expect(onBack).toHaveBeenCalled()
  stop()
})

test('a backend that answers but cuts every poll isn’t asked without end', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  const controller = new AbortController()
  const onAway = vi.fn()
  const cutPolls = (url: string, request: RequestInit) =>
    url.includes('live=') ? Promise.reject(new TypeError('cut')) : fetch(url, request)
  const ends = [1, 2].map(() => read(controller.signal, { fetch: cutPolls, onAway }).end)
  for (let second = 0; second < 100; second += 1) {
    await vi.advanceTimersByTimeAsync(1000)
    for (let turn = 0; turn < 5; turn += 1) await new Promise(resolve => setImmediate(resolve))
  }
  expect(server.asked.length).toBeLessThan(100)
  expect(onAway).not.toHaveBeenCalled()
  controller.abort()
  await Promise.all(ends)
})

test('while there is no connection, one stream asks for all, and all go on when it is answered', async () => {
  const controller = new AbortController()
  let isCut = true
  const ask = vi.fn((url: string, request: RequestInit) =>
    isCut ? Promise.reject(new TypeError('cut')) : fetch(url, request),
  )
  server.publish('/a', 1)
  const streams = Array.from({ length: 9 }, () => read(controller.signal, { fetch: ask }))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ask.mock.calls.length).toBeLessThan(40)
  isCut = false
  await until(() => streams.some(({ items }) => items.length === 1))
  await eventually(() => expect(streams.map(({ items }) => items)).toEqual(streams.map(() => [1])))
  controller.abort()
  await Promise.all(streams.map(({ end }) => end))
})

test('streams that only lost a poll don’t hold up who waits for the connection', async () => {
  const controller = new AbortController()
  const polls = Array.from({ length: 5 }, () => read(controller.signal))
  await until(() => server.followed().length === 5)
  server.publish('/b', 1)
  server.refuseNext(0)
  const onAway = vi.fn()
  const lost = read(controller.signal, { url: `${server.url}/b`, onAway })
  await vi.waitFor(() => expect(onAway).toHaveBeenCalled())
  server.refusePolls('/a', 0)
  const lostAt = performance.now()
  await until(() => lost.items.length === 1)
  expect(performance.now() - lostAt).toBeLessThan(3000)
  controller.abort()
  await Promise.all([lost, ...polls].map(({ end }) => end))
})

test.each([
  ['answers polls at once, without news', 200, { 'stream-next-offset': '0', 'stream-up-to-date': 'true' }],
  ['asks for a pause of many years', 503, { 'retry-after': '9999999999' }],
])('a backend that %s isn’t asked without end', async (_, status, headers) => {
  const controller = new AbortController()
  const answer = vi.fn(async () => {
    await new Promise(resolve => setImmediate(resolve))
    return new Response('', { status, headers })
  })
  const { end } = read(controller.signal, { fetch: answer })
  for (let turn = 0; turn < 50; turn += 1) {
    await vi.advanceTimersByTimeAsync(1)
    await new Promise(resolve => setImmediate(resolve))
  }
  expect(answer.mock.calls.length).toBeLessThan(3)
  controller.abort()
  await end
})

test.each(['before the answer', 'in the middle of it'])(
  'a connection that dies silently %s is given up',
  async when => {
    const controller = new AbortController()
    let tries = 0
    const dying = async (url: string, request: RequestInit) => {
      if (++tries > 1) return fetch(url, request)
      const lost = new Promise<never>((_, fail) =>
        request.signal?.addEventListener('abort', () => fail(new Error('lost'))),
      )
      if (when === 'before the answer') return lost
      const headers = { 'stream-next-offset': '1' }
      return new Response(
        new ReadableStream({ start: body => body.enqueue(new TextEncoder().encode('[')), pull: () => lost }),
        { headers },
      )
    }
    server.publish('/a', 1)
    const { items } = read(controller.signal, { fetch: dying })
    await until(() => items.length === 1)
    controller.abort()
  },
)

test('a poll on a connection that was lost unnoticed is given up, and nothing is missed', async () => {
  const controller = new AbortController()
  const { items, end } = read(controller.signal)
  await until(() => server.followed().length === 1)
  const before = server.asked.length
  await until(() => server.asked.length > before)
  server.publish('/a', 1)
  await until(() => items.length === 1)
  controller.abort()
  await end
})

test('a poll is asked anew as soon as somebody doubts the connection', async () => {
  const controller = new AbortController()
  const onAway = vi.fn()
  const { end } = read(controller.signal, { onAway })
  await until(() => server.followed().length === 1)
  const before = server.asked.length
  doubtConnections()
  await vi.advanceTimersByTimeAsync(1000)
  await eventually(() => expect(server.asked.length).toBeGreaterThan(before))
  expect(onAway).not.toHaveBeenCalled()
  controller.abort()
  await end
})

test('a request from before the last doubt casts no new one', () => {
  const onPolls = vi.fn()
  const stop = onDoubt(onPolls)
  const askedAt = Date.now() - 1
  doubtConnections()
  doubtConnections(askedAt)
  expect(onPolls).toHaveBeenCalledOnce()
  stop()
})
