import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { durableStreamsTransport, type DurableStreamsOptions } from './durable-streams-transport.ts'
import { memoryOffsetStore, type LiveTransport } from './live-transport.ts'
import { streamServer, until } from './testing/stream-server.ts'

let server: Awaited<ReturnType<typeof streamServer>>
let transport: LiveTransport
const offsets = memoryOffsetStore()
const onStatusChange = vi.fn()
const onScopeRevoked = vi.fn()
const reconnected = vi.fn()

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance', 'Date'] })
  server = await streamServer()
  connect()
})

afterEach(async () => {
  transport.reset()
  server.stop()
  for (const path of ['/a', '/b']) await offsets.deleteOffset(path)
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.clearAllMocks()
})

/** The topic `a:x` lies on the stream `/a`. */
function connect(options: Partial<DurableStreamsOptions> = {}) {
  transport = durableStreamsTransport({
    baseUrl: server.url,
    scopeForTopic: topic => (topic.includes(':') ? `/${topic.split(':')[0]}` : undefined),
    offsets,
    onStatusChange,
    onScopeRevoked,
    ...options,
  })
  transport.onReconnect(reconnected)
}

const waiting = (path: string) => until(() => server.followed().includes(path))

test('all topics of a stream share one connection, which ends with the last of them', async () => {
  const heard: unknown[] = []
  const stops = await Promise.all([
    transport.subscribe('a:x', item => heard.push(['x', item])),
    transport.subscribe('a:y', item => heard.push(['y', item])),
    transport.subscribe('b:z', () => {}),
  ])
  await until(() => server.followed().length === 2)
  expect(server.asked.filter(({ path, live }) => path === '/a' && !live)).toHaveLength(1)
  expect(server.headers()).toMatchObject({ 'x-zul-protocol-version': '1' })

  server.publish('/a', 7, null, ['a:x'], { topic: 'a:x', event: 'one' }, { topic: 'a:nobody' }, { event: 'all' })
  await until(() => heard.length === 3)
  expect(heard).toEqual([
    ['x', { topic: 'a:x', event: 'one' }],
    ['x', { event: 'all' }],
    ['y', { event: 'all' }],
  ])

  stops[0]()
  stops[1]()
  await until(() => server.followed().length === 1)
  expect(server.followed()).toEqual(['/b'])
  expect(onStatusChange.mock.calls).toEqual([[true]])
  expect(reconnected).not.toHaveBeenCalled()
})

test('a header of the caller takes the place of our own, however it is spelled', async () => {
  connect({ headers: { 'x-zul-protocol-version': () => '2' } })
  await transport.subscribe('a:x', () => {})
  expect(server.headers()).toMatchObject({ 'x-zul-protocol-version': '2' })
})

test('a topic without a stream goes to the fallback, or nowhere', async () => {
  const stop = await transport.subscribe('nowhere', () => {})
  stop()
  expect(server.asked).toEqual([])

  const fallback = { subscribe: vi.fn(async () => stop), onReconnect: vi.fn(() => stop), reset() {} }
  connect({ fallback })
  const heard = () => {}
  expect(await transport.subscribe('nowhere', heard)).toBe(stop)
  expect(fallback.subscribe).toHaveBeenCalledWith('nowhere', heard, undefined)
  expect(fallback.onReconnect).toHaveBeenCalledWith(reconnected)
})

test('the offset is kept once the whole batch was heard, and the next connection goes on there', async () => {
  server.publish('/a', { topic: 'a:x' }, { topic: 'a:x' })
  const kept: unknown[] = []
  await transport.subscribe('a:x', () => void offsets.getOffset('/a').then(offset => kept.push(offset)))
  await waiting('/a')
  expect(kept).toEqual([undefined, undefined])

  transport.reset()
  await transport.subscribe('a:x', () => kept.push('again'))
  expect(server.asked.at(-1)).toMatchObject({ offset: '2', live: false })
  await waiting('/a')
  expect(kept).toHaveLength(2)
  expect(onStatusChange.mock.calls).toEqual([[true], [true]])
})

test('a listener that throws and a store that fails stop nothing', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const full = () => Promise.reject(new Error('full'))
  connect({ offsets: { getOffset: full, setOffset: full, deleteOffset: full } })
  const heard = vi.fn()
  await transport.subscribe('a:x', () => {
    throw new Error('broken')
  })
  await transport.subscribe('a:x', heard)
  for (const times of [1, 2]) {
    server.publish('/a', { topic: 'a:x' })
    await until(() => heard.mock.calls.length === times)
  }
  await waiting('/a')
  expect(server.asked.at(-1)).toMatchObject({ offset: '2', live: true })
  expect(logged).toHaveBeenCalled()
})

test('an offset that the backend forgot is dropped, and the stream read from its beginning at once', async () => {
  await offsets.setOffset('/a', '9')
  server.refuseNext(410)
  await transport.subscribe('a:x', () => {})
  expect(server.asked.map(({ offset }) => offset).slice(0, 2)).toEqual(['9', '-1'])
  await until(() => reconnected.mock.calls.length === 1)
  expect(onStatusChange.mock.calls).toEqual([[true]])
})

test('a stream that is refused from its beginning too is given up after six answers', async () => {
  server.refuseNext(410, 400, 410, 410, 410, 410)
  const subscribed = transport.subscribe('a:x', () => {})
  await until(() => server.asked.length === 6)
  await subscribed
  await vi.advanceTimersByTimeAsync(60_000)
  expect(server.asked).toHaveLength(6)
  expect(onStatusChange.mock.calls).toEqual([[false]])
})

test('a refused stream tells its listeners, and connects again for the next one', async () => {
  server.refuseNext(403)
  const onRefused = vi.fn()
  await Promise.all(['a:x', 'a:y'].map(topic => transport.subscribe(topic, () => {}, onRefused)))
  expect(onRefused).toHaveBeenCalledTimes(2)
  expect(onRefused.mock.calls[0]).toMatchObject([{ code: 'FORBIDDEN', status: 403 }])
  expect(onStatusChange).not.toHaveBeenCalled()

  await transport.subscribe('a:x', () => {}, onRefused)
  expect(server.asked).toHaveLength(2)
  await waiting('/a')
  server.refusePolls('/a', 401)
  await until(() => onRefused.mock.calls.length === 3)
  expect(onRefused.mock.lastCall).toMatchObject([{ code: 'UNAUTHENTICATED', status: 401 }])
})

test('one lost stream makes the state disconnected until it is back', async () => {
  await transport.subscribe('a:x', () => {})
  await waiting('/a')
  server.refuseNext(404, 404)
  await transport.subscribe('b:x', () => {})
  expect(onStatusChange.mock.calls).toEqual([[true], [false]])
  expect(reconnected).not.toHaveBeenCalled()
  await until(() => reconnected.mock.calls.length === 1)
  expect(onStatusChange.mock.lastCall).toEqual([true])
})

test.each([
  { status: 404, goesOnAt: '1', states: [[true], [false], [true]] },
  { status: 410, goesOnAt: '-1', states: [[true]] },
])('a stream that ends later with $status goes on at $goesOnAt', async ({ status, goesOnAt, states }) => {
  server.publish('/a', { topic: 'a:x' })
  await transport.subscribe('a:x', () => {})
  await waiting('/a')
  const before = server.asked.length
  server.refusePolls('/a', status)
  await until(() => server.asked.length > before)
  expect(server.asked[before]).toMatchObject({ offset: goesOnAt, live: false })
  await waiting('/a')
  await until(() => reconnected.mock.calls.length === 1)
  expect(onStatusChange.mock.calls).toEqual(states)
})

test.each([0, 503])(
  'while the backend answers %i it counts as away, and all is read again once it is back',
  async status => {
    server.refuseNext(status, status)
    await Promise.all([transport.subscribe('a:x', () => {}), transport.subscribe('b:x', () => {})])
    expect(onStatusChange.mock.calls).toEqual([[false]])
    await until(() => reconnected.mock.calls.length === 1)

    await until(() => server.followed().length === 2)
    server.refuseNext(status, status)
    for (const path of ['/a', '/b']) server.refusePolls(path, status)
    await until(() => reconnected.mock.calls.length > 0 && server.followed().length === 2)
    await vi.advanceTimersByTimeAsync(1000)
    expect(reconnected).toHaveBeenCalledTimes(2)
    expect(onStatusChange.mock.calls).toEqual([[false], [true], [false], [true]])
  },
)

test('a stream whose offsets are never accepted is given up, not read for ever', async () => {
  await transport.subscribe('a:x', () => {})
  for (let poll = 0; poll < 6; poll += 1) {
    await waiting('/a')
    server.refusePolls('/a', 400)
  }
  await vi.advanceTimersByTimeAsync(60_000)
  expect(server.asked).toHaveLength(12)
  expect(onStatusChange.mock.lastCall).toEqual([false])
})

test('a revoked stream forgets its offset for good, and no listener hears of it', async () => {
  const heard = vi.fn()
  await transport.subscribe('a:x', heard)
  await transport.subscribe('b:x', () => {})
  server.publish('/b', { topic: 'b:x' })
  await eventually(async () => expect(await offsets.getOffset('/b')).toBe('1'))

  server.publish('/a', { kind: 'scope_revoked', scope: '/b' }, { kind: 'scope_revoked', scope: '/a', reason: 'Banned' })
  await until(() => onScopeRevoked.mock.calls.length === 2)
  expect(onScopeRevoked.mock.calls).toEqual([
    ['/b', 'Access revoked'],
    ['/a', 'Banned'],
  ])
  server.publish('/a', { topic: 'a:x' })
  await until(() => heard.mock.calls.length === 1)
  await waiting('/a')
  expect(await Promise.all(['/a', '/b'].map(path => offsets.getOffset(path)))).toEqual([undefined, undefined])
})

test('after an old revocation all is read again: the person may have been let in since', async () => {
  server.publish('/a', { kind: 'scope_revoked', scope: '/b' })
  await transport.subscribe('a:x', () => {})
  await until(() => reconnected.mock.calls.length === 1)
  expect(onScopeRevoked.mock.calls).toEqual([['/b', 'Access revoked']])
})
