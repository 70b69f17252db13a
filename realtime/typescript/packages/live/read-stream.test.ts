import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { readStream } from './read-stream.ts'
import { streamServer, until } from './testing/stream-server.ts'

let server: Awaited<ReturnType<typeof streamServer>>

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  server = await streamServer()
})
afterEach(() => {
  server.stop()
  vi.useRealTimers()
})

function read(signal: AbortSignal) {
  const items: unknown[] = []
  const end = (async () => {
    for await (const batch of readStream({ url: `${server.url}/a`, offset: '-1', signal })) items.push(...batch.items)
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

test('an abort ends a poll, and a wait for the next try', async () => {
  for (const status of [[], [503]]) {
    const controller = new AbortController()
    const before = server.asked.length
    server.refuseNext(...status)
    const { end } = read(controller.signal)
    await vi.waitFor(() => expect(server.asked.length).toBeGreaterThan(before))
    controller.abort()
    await end
  }
})
