import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createListeners } from '#src/lib/listeners.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { followSession } from './follow-session.ts'
import { emptySession } from './session-state.ts'

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }))
afterEach(() => void vi.useRealTimers())

const line = (text: string) => JSON.stringify({ type: 'text', at: '1', text })

/** A body whose bytes come in chunks of the given size. */
const bodyOf = (text: string, size: number) => {
  const bytes = new TextEncoder().encode(text)
  return new ReadableStream<Uint8Array>({
    start(controller) {
      for (let at = 0; at < bytes.length; at += size) controller.enqueue(bytes.slice(at, at + size))
      controller.close()
    },
  })
}

test('a polled session is asked less often while nothing happens, and at once after a message', async () => {
  const asked: [from: number, after: number][] = []
  let waited = 0
  const bodies = [bodyOf(`${line('Zoë')}\n\n${line('cut off')}`, 1)]
  const follow = async (from: number) => {
    asked.push([from, waited])
    waited = 0
    if (asked.length === 3) throw new TypeError('fetch failed')
    return bodies.shift() ?? null
  }
  const pass = async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      waited++
      await vi.advanceTimersByTimeAsync(1000)
    }
  }
  const session = valueStore(emptySession)
  const waker = createListeners()
  const controller = new AbortController()
  const end = followSession({
    port: { follow, send: vi.fn(), stop: vi.fn() },
    session,
    signal: controller.signal,
    waker,
  })
  await vi.waitFor(() => expect(session.get().items).toMatchObject([{ text: 'Zoë' }]))
  await pass(1 + 2 + 4 + 8 + 10 + 10)
  expect(asked).toEqual([
    [0, 0],
    [1, 1],
    [1, 2],
    [1, 4],
    [1, 8],
    [1, 10],
    [1, 10],
  ])

  waker.tell()
  await vi.advanceTimersByTimeAsync(0)
  expect(asked).toHaveLength(8)
  await pass(1)
  expect(asked).toHaveLength(9)
  controller.abort()
  await end
})

test('a thread that was refused with a 401 goes on for who is still signed in', async () => {
  const headers = { 'stream-next-offset': '1', 'stream-closed': 'true' }
  const fetch = vi.fn(async () => new Response(`[${line('Hello')}]`, { headers }))
  vi.stubGlobal('fetch', fetch.mockResolvedValueOnce(new Response('', { status: 401 })))
  const session = valueStore(emptySession)
  const stream = { url: 'https://backend/streams/session/t1', key: 'session:t1' }
  const { signal } = new AbortController()
  void followSession({ port: { stream, send: vi.fn() }, session, signal, waker: createListeners() })
  await vi.advanceTimersByTimeAsync(5000)
  await vi.waitFor(() => expect(session.get().items).toMatchObject([{ text: 'Hello' }]))
  vi.unstubAllGlobals()
})
