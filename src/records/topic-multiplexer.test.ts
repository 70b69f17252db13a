import { afterEach, expect, test, vi } from 'vitest'
import type { LiveTransport } from '#live/live-transport.ts'
import { topicMultiplexer } from './topic-multiplexer.ts'

afterEach(() => vi.restoreAllMocks())

/** A transport whose topics are answered by hand. */
function fakeTransport() {
  const topics: { publish(item: unknown): void; refuse(error: Error): void; answer(): void; stopped: boolean }[] = []
  const listeners = new Set<() => void>()
  const transport: LiveTransport = {
    subscribe: (_, publish, refuse = () => {}) =>
      new Promise(resolve => {
        const topic = { publish, refuse, answer: () => resolve(() => void (topic.stopped = true)), stopped: false }
        topics.push(topic)
      }),
    onReconnect(listener) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    reset() {},
  }
  return { transport, topics, listeners }
}

test('all watches of a topic share one subscription until the last one stops', async () => {
  const { transport, topics, listeners } = fakeTransport()
  const [first, second, reconnected] = [vi.fn(), vi.fn(), vi.fn()]
  const stopFirst = topicMultiplexer(transport)([{ topic: 'a', handle: first }], reconnected)
  const stopSecond = topicMultiplexer(transport)([{ topic: 'a', handle: second }], reconnected)
  expect(topics).toHaveLength(1)
  topics[0]?.answer()
  await Promise.all([stopFirst.ready, stopSecond.ready])

  topics[0]?.publish('item')
  expect([first.mock.calls, second.mock.calls]).toEqual([[['item']], [['item']]])
  for (const listener of listeners) listener()
  expect(reconnected).toHaveBeenCalledTimes(2)

  stopFirst()
  stopFirst()
  expect([topics[0]?.stopped, listeners.size]).toEqual([false, 1])
  stopSecond()
  expect([topics[0]?.stopped, listeners.size]).toEqual([true, 0])
})

test('a watch that stops before the transport answered leaves no subscription behind', async () => {
  const { transport, topics } = fakeTransport()
  const stop = topicMultiplexer(transport)([{ topic: 'a', handle() {} }], () => {})
  stop()
  expect(topics[0]?.stopped).toBe(false)
  topics[0]?.answer()
  await stop.ready
  expect(topics[0]?.stopped).toBe(true)
})

test('a refusal reaches whoever asked for it, and the next watch subscribes again for all', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { transport, topics } = fakeTransport()
  const watch = topicMultiplexer(transport)
  const [handle, refused, error] = [vi.fn(), vi.fn(), new Error('no')]
  const { ready } = watch([{ topic: 'a', handle }], () => {})
  topics[0]?.refuse(error)
  topics[0]?.answer()
  await ready
  expect(logged).toHaveBeenCalledExactlyOnceWith('live: subscribing to "a" failed', error)

  watch([{ topic: 'a', handle() {}, refused }], () => {})
  expect(topics).toHaveLength(2)
  topics[1]?.publish('item')
  topics[1]?.refuse(error)
  expect(handle).toHaveBeenCalledExactlyOnceWith('item')
  expect(refused).toHaveBeenCalledExactlyOnceWith(error)
  expect(logged).toHaveBeenCalledOnce()
})

test('without a transport nothing is watched', async () => {
  const stop = topicMultiplexer(undefined)([{ topic: 'a', handle() {} }], () => {})
  await stop.ready
  stop()
})
