import { expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { tryAgain } from '#live/try-again.ts'
import { RpcError } from '#frontend/live/rpc-error.ts'
import type { RecordsOptions } from '../records-options.ts'
import type { Where } from '../rows/where.ts'
import { card, cardRecords } from '../testing/card-records.ts'
import { fakeBackend, lateAnswer } from '../testing/fake-backend.ts'
import { atEnd, cardOf, openStore, settled } from '../testing/windows.ts'
import { createCollection } from './collection.ts'

const TOPIC = 'projects:p1:cards'
function openCards(backend: ReturnType<typeof fakeBackend>, options: Partial<RecordsOptions> = {}) {
  const { client, transport } = backend
  const cards = createCollection(card, 'Card', cardRecords.spec.records.Card, { client, transport, ...options })
  /** Follows a query as a screen does. */
  const follow = (where: Where) => {
    const query = cards.rows.query(where)
    const stop = query.subscribe(() => {})
    atEnd(stop)
    const shown = () => query.getSnapshot().data.map(row => `${String(row.id)} ${String(row.updatedAt)}`)
    const status = () => query.getSnapshot().status
    return { shown, status, stop, error: () => query.getSnapshot().error }
  }
  atEnd(cards.dispose)
  return { ...cards, follow }
}

test('queries share a read, follow its events, and let go of it with the last one', async () => {
  const backend = fakeBackend({ 'card.list': () => [cardOf('a'), cardOf('b', 6)] })
  const { rows, follow } = openCards(backend)
  const all = follow({ projectId: 'p1' })
  const titled = follow({ projectId: 'p1', title: 'Card b' })
  await eventually(() => expect([all.status(), titled.status()]).toEqual(['ready', 'ready']))
  expect(backend.inputs()).toEqual([{ projectId: 'p1' }])
  expect([all.shown(), titled.shown()]).toEqual([['a 1', 'b 6'], ['b 6']])

  const heard = vi.fn()
  const stopHearing = rows.query({ projectId: 'p1' }).subscribe(heard)
  backend.publish(TOPIC, 'updated', cardOf('b', 5))
  backend.publish(TOPIC, 'created', cardOf('c'))
  backend.publish(TOPIC, 'moved', { ...cardOf('c', 2), from: 'open' })
  backend.publish(TOPIC, 'removed', { id: 'a', projectId: 'p1' })
  await eventually(() => expect(all.shown()).toEqual(['b 6', 'c 2']))
  expect(rows.get('c')).toEqual(cardOf('c', 2))
  expect(heard).toHaveBeenCalledTimes(2)
  stopHearing()

  all.stop()
  await settled()
  expect(backend.topics()).toEqual([TOPIC])
  titled.stop()
  await settled()
  expect(backend.topics()).toEqual([])
})

test('a row goes when no read holds it any more', async () => {
  const backend = fakeBackend({ 'card.list': () => [cardOf('a'), cardOf('b')], 'card.get': () => cardOf('a') })
  const { follow } = openCards(backend)
  const all = follow({ projectId: 'p1' })
  const one = follow({ projectId: 'p1', id: 'a' })
  await eventually(() => expect([all.status(), one.status()]).toEqual(['ready', 'ready']))

  backend.answers['card.list'] = () => []
  backend.reconnect()
  await eventually(() => expect(all.shown()).toEqual(['a 1']))
  backend.answers['card.get'] = () => {
    throw new RpcError('NOT_FOUND', 'There is no such card.', 404)
  }
  backend.reconnect()
  await eventually(() => expect(all.shown()).toEqual([]))

  // The row is there again, as it was.
  backend.answers['card.list'] = () => [cardOf('a')]
  backend.reconnect()
  await eventually(() => expect(all.shown()).toEqual(['a 1']))
})

test('a late answer neither brings back a removed row nor takes away a newer one', async () => {
  const [first, second] = [lateAnswer(), lateAnswer()]
  const backend = fakeBackend({ 'card.list': first.answer })
  const { follow } = openCards(backend)
  const all = follow({ projectId: 'p1' })
  await settled()
  backend.publish(TOPIC, 'removed', { id: 'a', projectId: 'p1' })
  backend.answers['card.list'] = second.answer
  backend.reconnect()
  await settled()
  second.resolve([cardOf('b'), cardOf('c')])
  await eventually(() => expect(all.shown()).toEqual(['b 1', 'c 1']))
  first.resolve([cardOf('a'), cardOf('b')])
  await eventually(() => expect(all.status()).toBe('ready'))
  expect(all.shown()).toEqual(['b 1', 'c 1'])
})

test('an answer takes away nothing that came after its question, also when the screen was closed in between', async () => {
  const [list, get] = [lateAnswer(), lateAnswer()]
  const backend = fakeBackend({ 'card.list': list.answer, 'card.get': get.answer })
  const { follow } = openCards(backend)
  const closed = follow({ projectId: 'p1' })
  const one = follow({ projectId: 'p1', id: 'b' })
  await settled()
  closed.stop()
  await settled()
  backend.answers['card.list'] = () => [cardOf('a'), cardOf('b')]
  const all = follow({ projectId: 'p1' })
  await eventually(() => expect(all.shown()).toEqual(['a 1', 'b 1']))

  list.resolve([cardOf('a')])
  get.reject(new RpcError('NOT_FOUND', 'There is no such card.', 404))
  await eventually(() => expect(one.status()).toBe('ready'))
  expect(all.shown()).toEqual(['a 1', 'b 1'])
})

test('a failed or odd answer is an error, and a query that no read answers too', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const backend = fakeBackend({ 'card.list': () => [{ ...cardOf('a'), title: 1 }] })
  const { follow } = openCards(backend)
  const [all, titled] = [follow({ projectId: 'p1' }), follow({ title: 'T' })]
  await eventually(() => expect([all.status(), titled.status()]).toEqual(['error', 'error']))
  expect(all.error()?.message).toMatch("card.list answer doesn't match the contract: 0.title ")
  expect(titled.error()?.message).toBe('card.Card: no read matches a query on title; list one in reads')

  backend.publish(TOPIC, 'created', { id: 'a' })
  await settled()
  expect(console.error).toHaveBeenCalledWith('live: card.Card', expect.any(Error))

  backend.answers['card.list'] = () => [cardOf('a')]
  backend.reconnect()
  await eventually(() => expect([all.status(), ...all.shown()]).toEqual(['ready', 'a 1']))
})

test.each([true, false])(
  'rows opened while the backend is away come once it is back (with a store: %s)',
  async stored => {
    const away = () => {
      throw new RpcError('INTERNAL', 'Restarting.', 503)
    }
    const backend = fakeBackend({ 'card.list': away })
    const { follow } = openCards(backend, { persistence: stored ? openStore() : undefined })
    const all = follow({ projectId: 'p1' })
    await eventually(() => expect(all.status()).toBe('error'))
    backend.answers['card.list'] = () => [cardOf('a')]
    tryAgain()
    await eventually(() => expect([all.status(), ...all.shown()]).toEqual(['ready', 'a 1']))
  },
)

test('a row that was deleted while nobody looked doesn’t come back from the store', async () => {
  const backend = fakeBackend({ 'card.list': () => [cardOf('a'), cardOf('b')] })
  const before = openCards(backend, { persistence: openStore() }).follow({ projectId: 'p1' })
  await eventually(() => expect(before.shown()).toHaveLength(2))
  backend.publish(TOPIC, 'created', cardOf('c'))
  await eventually(() => expect(before.shown()).toHaveLength(3))
  const store = openStore()
  await eventually(async () => expect(await store.loadCollection('card.Card')).toHaveLength(3))
  before.stop()

  backend.answers['card.list'] = () => [cardOf('b')]
  const after = openCards(backend, { persistence: store }).follow({ projectId: 'p1' })
  await eventually(() => expect(after.shown()).toEqual(['b 1']))
  await eventually(async () => expect(await store.loadCollection('card.Card')).toHaveLength(1))
})

test('refused topics are tried again, ever more seldom, and reported once', async () => {
  vi.useFakeTimers()
  const onRefused = vi.fn()
  const forbidden = () => {
    throw new RpcError('FORBIDDEN', 'Not yet.', 403)
  }
  const backend = fakeBackend({ 'card.list': forbidden })
  const { follow } = openCards(backend, { onRefused, retryRefused: { tries: 4, delayMs: 500 } })
  const all = follow({ projectId: 'p1' })
  await vi.advanceTimersByTimeAsync(0)
  expect(all.status()).toBe('ready')

  const reads: number[] = []
  const start = Date.now()
  backend.answers['card.list'] = () => {
    reads.push(Date.now() - start)
    return forbidden()
  }
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await vi.advanceTimersByTimeAsync(60_000)
  expect(reads).toEqual([500, 1500, 3500, 7500])

  backend.refuse(TOPIC)
  backend.refuse(TOPIC)
  expect(onRefused).toHaveBeenCalledExactlyOnceWith({ name: 'card.Card', topic: TOPIC, error: expect.any(Error) })
})

test('all windows share the stored rows, which stand in for a backend that is down', async () => {
  const store = openStore()
  const backend = fakeBackend({ 'card.list': () => [cardOf('a'), cardOf('b')] })
  const first = openCards(backend, { persistence: store })
  const all = first.follow({ projectId: 'p1' })
  await eventually(() => expect(all.shown()).toEqual(['a 1', 'b 1']))

  const down = fakeBackend({
    'card.list': () => {
      throw new RpcError('INTERNAL', 'No answer.', 0)
    },
  })
  const second = openCards(down, { persistence: openStore() })
  const same = second.follow({ projectId: 'p1' })
  await eventually(() => expect([same.status(), ...same.shown()]).toEqual(['ready', 'a 1', 'b 1']))

  backend.publish(TOPIC, 'updated', cardOf('a', 2))
  backend.publish(TOPIC, 'removed', { id: 'b', projectId: 'p1' })
  await eventually(() => expect(same.shown()).toEqual(['a 2']))

  // A command may remove a row that no screen shows.
  const unseen = openCards(backend, { persistence: store })
  unseen.drop({ id: 'a' })
  await eventually(() => expect(same.shown()).toEqual([]))
})

test('after a sign-out nothing is left, not even of an answer that is on its way', async () => {
  const store = openStore()
  const backend = fakeBackend({ 'card.list': () => [cardOf('a')] })
  const { follow } = openCards(backend, { persistence: store })
  const all = follow({ projectId: 'p1' })
  await eventually(() => expect(all.shown()).toEqual(['a 1']))

  const late = lateAnswer()
  backend.answers['card.list'] = late.answer
  backend.reconnect()
  await settled()
  await store.clearAll()
  late.resolve([cardOf('a'), cardOf('b')])
  await settled()
  expect(all.shown()).toEqual([])
  expect(await store.loadCollection('card.Card')).toEqual([])
})
