import { expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { isRecord } from '#core/json-schema.ts'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { memoryStorage } from '#src/outbox/key-value-storage.ts'
import { soleLeaderElection } from '#src/outbox/leader-election.ts'
import { createOnlineDetector } from '#src/outbox/online-detector.ts'
import type { RecordsOptions } from '../records-options.ts'
import { fakeBackend, lateAnswer } from '../testing/fake-backend.ts'
import { requestNews } from './request-news.ts'
import { atEnd, cardOf, openRecords, openStore, settled } from '../testing/windows.ts'

type Backend = ReturnType<typeof fakeBackend>
const rename = ({ id, title }: Record<string, unknown>) => cardOf(String(id), 2, { title: String(title) })
const fail = (error: Error) => () => {
  throw error
}

/** A window with the board open. The first one leads. */
async function openWindow(backend: Backend, persistence = openStore(), onUnsent?: RecordsOptions['onUnsent']) {
  backend.answers['card.list'] ??= () => [cardOf('a'), cardOf('b')]
  const records = openRecords(backend, { persistence, offline: true, onUnsent })
  const query = records.collections.Card.query({ projectId: 'p1' })
  atEnd(query.subscribe(() => {}))
  await eventually(() => expect(query.getSnapshot().data.length).toBeGreaterThan(1))
  await settled()
  const titles = () => query.getSnapshot().data.map(card => card.title)
  return { ...records, titles, storage: persistence.offlineStorage('card') }
}

const renames = (backend: Backend) => backend.called().filter(name => name === 'card.rename').length

test('a window that doesn’t lead shows its change at once, and the leading one sends it', async () => {
  const late = lateAnswer()
  const [first, second] = [fakeBackend({ 'card.rename': late.answer }), fakeBackend()]
  const leader = await openWindow(first)
  const other = await openWindow(second)

  const seen: string[][] = []
  other.collections.Card.query({ projectId: 'p1' }).subscribe(() => seen.push(other.titles()))
  const { settled: done, requestId } = other.commands.rename({ id: 'a', title: 'Mine' })
  expect(other.titles()).toEqual(['Mine', 'Card b'])
  // The leading window shows what it is about to send.
  await eventually(() => expect(leader.titles()).toEqual(['Mine', 'Card b']))
  late.resolve(cardOf('a', 2, { title: 'Mine, confirmed' }))

  expect((await done).title).toBe('Mine, confirmed')
  expect([leader.titles(), other.titles()]).toEqual([
    ['Mine, confirmed', 'Card b'],
    ['Mine, confirmed', 'Card b'],
  ])
  expect(seen.flat()).not.toContain('Card a')
  expect([renames(first), renames(second)]).toEqual([1, 0])
  expect(first.inputs().at(-1)).toEqual({ id: 'a', title: 'Mine', requestId })
  await eventually(async () => expect(await leader.storage.keys()).toEqual([]))
})

test('a refusal reaches only the window that waits, with its code', async () => {
  const taken = new RpcError('TAKEN', 'This title is taken.', 409)
  const onUnsent = vi.fn()
  await openWindow(fakeBackend({ 'card.rename': fail(taken) }), undefined, onUnsent)
  const other = await openWindow(fakeBackend())
  const result = await other.commands.rename({ id: 'a', title: 'Mine' }).result
  expect(result).toMatchObject({ ok: false, error: { code: 'TAKEN', message: 'This title is taken.' } })
  expect(other.titles()).toEqual(['Card a', 'Card b'])
  expect(onUnsent).not.toHaveBeenCalled()
})

test('whoever waits for a refusal isn’t told of it twice, also when the leading window has closed', async () => {
  const leader = await openWindow(fakeBackend({ 'card.rename': lateAnswer().answer }))
  const onUnsent = vi.fn()
  const taken = new RpcError('TAKEN', 'This title is taken.', 409)
  const other = await openWindow(fakeBackend({ 'card.rename': fail(taken) }), undefined, onUnsent)
  const { result } = other.commands.rename({ id: 'a', title: 'Mine' })
  await eventually(async () => expect(await leader.storage.keys()).toHaveLength(1))
  leader.dispose()
  expect(await result).toMatchObject({ ok: false, error: { code: 'TAKEN' } })
  expect(onUnsent).not.toHaveBeenCalled()
})

test.each([{ title: 'Card a' }, null])('nothing is sent over what somebody else has written since', async replaces => {
  const backend = fakeBackend({ 'card.get': () => cardOf('a', 2, { title: 'Theirs' }) })
  const { commands, titles } = await openWindow(backend)
  const { result } = commands.rename({ id: 'a', title: 'Mine' }, { replaces })
  expect(await result).toMatchObject({ ok: false, error: { code: 'OVERTAKEN' } })
  expect([titles(), renames(backend)]).toEqual([['Theirs', 'Card b'], 0])
})

test.each([
  ['somebody was quicker than', 'OVERTAKEN', { 'card.get': () => cardOf('a', 2, { title: 'Theirs' }) }],
  [
    'the backend refuses',
    'FORBIDDEN',
    { 'card.get': () => cardOf('a'), 'card.rename': fail(new RpcError('FORBIDDEN', 'No.', 403)) },
  ],
])('the person is told when %s what an earlier page has left', async (_, code, answers) => {
  const store = openStore()
  const before = await openWindow(fakeBackend({ 'card.rename': fail(new RpcError('INTERNAL', 'Down.', 503)) }), store)
  before.commands.rename({ id: 'a', title: 'Mine' }, { replaces: { title: 'Card a' } })
  await eventually(async () => expect(await before.storage.keys()).toHaveLength(1))
  before.dispose()
  const onUnsent = vi.fn()
  await openWindow(fakeBackend(answers), store, onUnsent)
  await eventually(() => expect(onUnsent).toHaveBeenCalledOnce())
  expect(onUnsent.mock.calls[0]?.[0]).toMatchObject({ name: 'card.rename', refusal: { code } })
})

test('when the leading window closes, the next one sends what is stored', async () => {
  const leader = await openWindow(fakeBackend({ 'card.rename': lateAnswer().answer }))
  const backend = fakeBackend({ 'card.rename': rename })
  const other = await openWindow(backend)
  const given = leader.commands.rename({ id: 'a', title: 'First' })
  const own = other.commands.rename({ id: 'b', title: 'Second' })
  await eventually(async () => expect(await leader.storage.keys()).toHaveLength(2))
  leader.dispose()
  await expect(given.settled).rejects.toThrow('Disposed')
  expect((await own.settled).title).toBe('Second')
  await eventually(() => expect(other.titles()).toEqual(['First', 'Second']))
  expect(renames(backend)).toBe(2)
})

test('a write that waits survives a reload and shows until it is sent', async () => {
  const store = openStore()
  const down = fakeBackend({ 'card.rename': fail(new RpcError('INTERNAL', 'Down.', 503)) })
  const before = await openWindow(down, store)
  const news: string[] = []
  const { requestId } = before.commands.rename({ id: 'a', title: 'Mine' })
  const hear = (id: string, said: string) => {
    if (id === requestId) news.push(said)
  }
  atEnd(requestNews.add(hear))
  before.commands.create({ projectId: 'p1', title: 'New' }).result.catch(() => {})
  await eventually(() => expect(renames(down)).toBe(1))
  await eventually(async () => expect(await before.storage.keys()).toHaveLength(2))
  before.dispose()

  const late = lateAnswer()
  const backend = fakeBackend({
    'card.rename': late.answer,
    'card.create': ({ title }) => cardOf('c', 3, { title: String(title) }),
  })
  const after = await openWindow(backend, store)
  await eventually(() => expect(after.titles()[0]).toBe('Mine'))
  late.resolve(cardOf('a', 2, { title: 'Mine' }))
  await eventually(() => expect(after.titles()).toEqual(['Mine', 'Card b', 'New']))
  expect([renames(backend), backend.called().filter(name => name === 'card.create').length]).toEqual([1, 1])
  await eventually(() => expect(news).toEqual(['stored', 'done']))
})

test('what an earlier page has left in the queue is told as refused when its person signs out', async () => {
  const store = openStore()
  const down = { 'card.rename': fail(new RpcError('INTERNAL', 'Down.', 503)) }
  const before = await openWindow(fakeBackend(down), store)
  const { requestId } = before.commands.rename({ id: 'a', title: 'Mine' })
  await eventually(async () => expect(await before.storage.keys()).toHaveLength(1))
  before.dispose()
  const after = await openWindow(fakeBackend(down), store)
  await eventually(() => expect(after.titles()[0]).toBe('Mine'))
  const news = vi.fn()
  atEnd(requestNews.add(news))
  await store.clearAll()
  await eventually(() => expect(news).toHaveBeenCalledWith(requestId, 'refused'))
})

test('every window shows what waits, also one that was reloaded and doesn’t lead', async () => {
  const late = lateAnswer()
  const leader = await openWindow(fakeBackend({ 'card.rename': late.answer }))
  const before = await openWindow(fakeBackend())
  before.commands.rename({ id: 'a', title: 'Mine' }).result.catch(() => {})
  await eventually(() => expect(leader.titles()[0]).toBe('Mine'))
  before.dispose()

  const after = await openWindow(fakeBackend())
  await eventually(() => expect(after.titles()).toEqual(['Mine', 'Card b']))
  const seen: string[][] = []
  after.collections.Card.query({ projectId: 'p1' }).subscribe(() => seen.push(after.titles()))
  late.resolve(cardOf('a', 2, { title: 'Mine, confirmed' }))
  await eventually(() => expect(after.titles()).toEqual(['Mine, confirmed', 'Card b']))
  expect(seen.flat()).not.toContain('Card a')
})

test('edits of two windows are sent in their order, also when the clock was set back between them', async () => {
  const late = lateAnswer()
  const backend = fakeBackend({ 'card.rename': late.answer })
  const leader = await openWindow(backend)
  const other = await openWindow(fakeBackend())
  for (const title of ['1', '2']) leader.commands.rename({ id: 'a', title }).result.catch(() => {})
  await eventually(() => expect(other.titles()).toEqual(['2', 'Card b']))
  const now = Date.now.bind(Date)
  vi.spyOn(Date, 'now').mockImplementation(() => now() - 3_600_000)
  const last = other.commands.rename({ id: 'a', title: '3' })
  await eventually(async () => expect(await leader.storage.keys()).toHaveLength(3))
  late.resolve(cardOf('a', 2))
  await last.settled
  const sent = backend.inputs().flatMap(input => (isRecord(input) && input.title ? [input.title] : []))
  expect(sent).toEqual(['1', '2', '3'])
})

test('a write at which the backend always fails holds up only its own card, and is given up with its text kept', async () => {
  const broken = ({ id, title }: Record<string, unknown>) => {
    if (id === 'a') throw new RpcError('INTERNAL', 'HTTP 500', 500)
    return rename({ id, title })
  }
  const backend = fakeBackend({ 'card.rename': broken })
  const onUnsent = vi.fn<NonNullable<RecordsOptions['onUnsent']>>()
  const before = await openWindow(backend, openStore(), onUnsent)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  const { result } = before.commands.rename({ id: 'a', title: 'Long text' })
  expect((await before.commands.rename({ id: 'b', title: 'Other' }).settled).title).toBe('Other')
  for (let minute = 0; minute < 12; minute++) await vi.advanceTimersByTimeAsync(60_000)
  expect(await result).toMatchObject({ ok: false, error: { message: 'HTTP 500' } })
  const unsent = { name: 'card.rename', input: { id: 'a', title: 'Long text' } }
  expect(onUnsent.mock.calls).toEqual([[expect.objectContaining(unsent)]])
  before.dispose()

  vi.useRealTimers()
  backend.answers['card.rename'] = rename
  const after = await openWindow(backend, openStore(), onUnsent)
  await eventually(() => expect(onUnsent).toHaveBeenCalledTimes(2))
  expect(onUnsent.mock.lastCall).toMatchObject([unsent])
  await onUnsent.mock.lastCall?.[0].retry()
  expect(after.titles()[0]).toBe('Long text')
  await eventually(async () => expect(await after.storage.keys()).toEqual([]))
})

test('new writes come after stored ones, also when the clock was set back since', async () => {
  const store = openStore()
  const before = await openWindow(fakeBackend({ 'card.rename': lateAnswer().answer }), store)
  for (const title of ['1', '2']) before.commands.rename({ id: 'a', title }).result.catch(() => {})
  await eventually(async () => expect(await before.storage.keys()).toHaveLength(2))
  before.dispose()

  const now = Date.now.bind(Date)
  vi.spyOn(Date, 'now').mockImplementation(() => now() - 3_600_000)
  const late = lateAnswer()
  const after = await openWindow(fakeBackend({ 'card.rename': late.answer }), store)
  const last = after.commands.rename({ id: 'a', title: '3' })
  await eventually(async () => expect(await after.storage.keys()).toHaveLength(3))
  late.resolve(cardOf('a', 2))
  await last.settled
  expect(await after.storage.keys()).toHaveLength(0)
})

test('rate limits are waited out in place, six times in a row', async () => {
  const backend = fakeBackend({
    'card.rename': fail(new RpcError('RATE_LIMITED', 'Slow down: send again in 4 seconds', 429)),
  })
  const { commands, titles } = await openWindow(backend)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { settled: done } = commands.rename({ id: 'a', title: 'Mine' })
  await eventually(() => expect(renames(backend)).toBe(1))
  await vi.advanceTimersByTimeAsync(4_900)
  expect(renames(backend)).toBe(1)
  await vi.advanceTimersByTimeAsync(25_100)
  expect([renames(backend), ...titles()]).toEqual([7, 'Mine', 'Card b'])

  backend.answers['card.rename'] = rename
  await vi.advanceTimersByTimeAsync(1_000)
  expect((await done).title).toBe('Mine')
})

test('a repeated request, and a change of nothing, go straight to the backend', async () => {
  const late = lateAnswer()
  const backend = fakeBackend({ 'card.create': late.answer, 'card.rename': rename })
  const { commands, storage } = await openWindow(backend)
  const first = commands.create({ projectId: 'p1', title: 'New' }, { requestId: 'r1' })
  await eventually(() => expect(backend.called().at(-1)).toBe('card.create'))
  const again = commands.create({ projectId: 'p1', title: 'New' }, { requestId: 'r1' })
  expect((await commands.rename({ id: 'unknown', title: 'Mine' }).settled).title).toBe('Mine')
  expect(await storage.keys()).toHaveLength(1)
  late.resolve(cardOf('c', 2))
  expect(await Promise.all([first.settled, again.settled])).toEqual([cardOf('c', 2), cardOf('c', 2)])
})

test('what must not be stored, or has somebody waiting for it, runs once and can fail', async () => {
  const down = new TypeError('Failed to fetch')
  const backend = fakeBackend({ 'card.remove': fail(down), 'card.rename': fail(down) })
  const { commands, titles, storage } = await openWindow(backend)
  const marked = commands.remove({ id: 'a' })
  const asked = commands.rename({ id: 'a', title: 'Mine' }, { direct: true })
  expect([titles()[0], await storage.keys()]).toEqual(['Mine', []])
  await expect(marked.settled).rejects.toThrow('Failed to fetch')
  await expect(asked.settled).rejects.toThrow('Failed to fetch')
  expect([titles()[0], renames(backend)]).toEqual(['Card a', 1])
})

test('a sign-out ends what waits, in all windows', async () => {
  const store = openStore()
  const leader = await openWindow(fakeBackend({ 'card.rename': lateAnswer().answer }), store)
  const other = await openWindow(fakeBackend())
  const running = [
    leader.commands.rename({ id: 'a', title: 'One' }),
    leader.commands.rename({ id: 'a', title: 'Two' }),
    other.commands.rename({ id: 'b', title: 'Three' }),
  ]
  await eventually(async () => expect(await leader.storage.keys()).toHaveLength(3))
  await store.clearAll()
  for (const { settled: done } of running) await expect(done).rejects.toThrow('Session cleared')
  expect(await leader.storage.keys()).toEqual([])
})

test('windows that share no storage send their own writes', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const open = () => openStore({ idbFactory: { open: fail(new Error('no disk')) } as unknown as IDBFactory })
  const backends = [fakeBackend({ 'card.rename': rename }), fakeBackend({ 'card.rename': rename })]
  for (const backend of backends) {
    const { commands } = await openWindow(backend, open())
    expect((await commands.rename({ id: 'a', title: 'Mine' }).settled).title).toBe('Mine')
  }
  expect(backends.map(renames)).toEqual([1, 1])
})

test('writes go through the storage, the election and the detector that are given, and let go of the lead at their end', async () => {
  let isOnline = false
  const onlineDetector = { ...createOnlineDetector(), isOnline: () => isOnline }
  const offline = { storage: memoryStorage(), leaderElection: soleLeaderElection(), onlineDetector }
  const backend = fakeBackend({ 'card.create': () => cardOf('new') })
  const { commands, dispose } = openRecords(backend, { offline })
  const { settled: done } = commands.create({ projectId: 'p1', title: 'New' })
  await eventually(async () => expect(await offline.storage.keys()).toHaveLength(1))
  expect(backend.called()).toEqual([])
  isOnline = true
  onlineDetector.notifyOnline()
  await done
  dispose()
  await settled()
  expect(offline.leaderElection.isLeader()).toBe(false)
})
