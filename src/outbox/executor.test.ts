import { afterEach, expect, test, vi } from 'vitest'
import { findConnection, loseConnection } from '#live/try-again.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { orAborted } from '#src/lib/or-aborted.ts'
import type { KeyValueStorage } from '#src/store/live-records-store.ts'
import { executor, type Executor, type ExecutorOptions } from './executor.ts'
import { memoryStorage } from './key-value-storage.ts'
import { soleLeaderElection } from './leader-election.ts'
import { leadership } from './leadership.ts'
import { storeWrite, type Write } from './stored-writes.ts'

const START = Date.parse('2026-01-01T00:00:00Z')

/** The `age`-th write: the smaller, the older. */
const write = (id: string, age: number): Write => ({
  id,
  mutationFnName: 'card.rename',
  mutations: [],
  keys: [],
  idempotencyKey: id,
  createdAt: new Date(START + age).toISOString(),
  retryCount: 0,
  nextAttemptAt: START + age,
  metadata: null,
  version: 1,
})

const started: Executor[] = []
afterEach(() => {
  for (const one of started.splice(0)) one.dispose()
  vi.useRealTimers()
  defaultToaster.dismiss() // the files that run after this one have the same toaster
})

/** An executor whose sends wait until the test ends them. */
function open(options: Partial<ExecutorOptions> = {}) {
  const sent: string[] = []
  const ends: Deferred<unknown>[] = []
  const network = { online: true, back: () => {} }
  const storage = options.storage ?? memoryStorage()
  const queue = executor({
    storage,
    election: soleLeaderElection(),
    detector: {
      subscribe: listener => {
        network.back = listener
        return () => {}
      },
      notifyOnline: () => {},
      isOnline: () => network.online,
      dispose: () => {},
    },
    run: ({ id }) => {
      sent.push(id)
      const end = defer()
      ends.push(end)
      return end.promise
    },
    retry: (_, write) => write,
    ...options,
  })
  started.push(queue)
  const settle = async (outcome: unknown) => {
    const end = ends.at(-1)
    if (outcome instanceof Error) end?.reject(outcome)
    else end?.resolve(outcome)
    await turn()
  }
  return { queue, storage, sent, settle, network }
}

type Deferred<T> = { promise: Promise<T>; resolve(value: T): void; reject(error: unknown): void }
function defer<T = unknown>(): Deferred<T> {
  let resolve!: (value: T) => void
  let reject!: (error: unknown) => void
  const promise = new Promise<T>((...both) => ([resolve, reject] = both))
  return { promise, resolve, reject }
}

/** Lets everything run that waits for nothing outside. */
const turn = async () => {
  for (let step = 0; step < 50; step++) await Promise.resolve()
}

test('sends one write at a time, the oldest first, and forgets it when the backend took it', async () => {
  const { queue, storage, sent, settle } = open()
  await queue.started
  const first = queue.add(write('first', 1))
  void queue.add(write('third', 3))
  void queue.add(write('second', 2))
  await turn()
  expect(sent).toEqual(['first'])
  expect(await storage.keys()).toHaveLength(3)

  await settle('taken')
  expect(await first).toBe('taken')
  expect(sent).toEqual(['first', 'second'])
  await settle('taken')
  await settle('taken')
  expect(sent).toEqual(['first', 'second', 'third'])
  expect(await storage.keys()).toEqual([])
})

test('tries a failed write again after growing pauses, and at once when the network is back', async () => {
  vi.useFakeTimers()
  const { queue, sent, settle, network } = open()
  void queue.add(write('a', 1))
  void queue.add(write('b', 2))
  await turn()
  for (const pause of [1, 2, 4, 8, 16, 32, 60, 60]) {
    const before = sent.length
    await settle(new Error('no answer'))
    vi.advanceTimersByTime(pause * 1000 - 1)
    expect(sent).toHaveLength(before)
    vi.advanceTimersByTime(1)
    expect(sent).toHaveLength(before + 1)
  }
  await settle(new Error('no answer'))
  network.online = false
  vi.advanceTimersByTime(100_000)
  const before = sent.length
  network.online = true
  network.back()
  expect(sent).toHaveLength(before + 1)
  expect(new Set(sent)).toEqual(new Set(['a']))
})

test('drops a refused write, and sends one that can’t be stored', async () => {
  const refused = open({ retry: () => undefined })
  const outcome = refused.queue.add(write('a', 1)).catch((error: unknown) => error)
  await turn()
  await refused.settle(new Error('refused'))
  expect(await outcome).toEqual(new Error('refused'))
  expect(await refused.storage.keys()).toEqual([])

  const full: KeyValueStorage = { ...memoryStorage(), set: () => Promise.reject(new Error('disk full')) }
  vi.spyOn(console, 'error').mockReturnValue()
  const { queue, sent, settle } = open({ storage: full })
  const stored = vi.fn()
  const unstored = queue.add(write('a', 1), stored)
  await turn()
  expect(sent).toEqual(['a'])
  expect(stored).toHaveBeenCalledExactlyOnceWith(false)
  await settle('answer')
  expect(await unstored).toBe('answer')
})

test('after a reload sends what is stored, the oldest first, before anything new', async () => {
  const storage = memoryStorage()
  for (const [id, age] of Object.entries({ c: 3, a: 1, b: 2 })) await storeWrite(storage, write(id, age))
  await storage.set('tx:broken', '{')
  const { queue, sent, settle } = open({ storage })
  void queue.add(write('new', 9))
  await queue.started
  await turn()
  for (let left = 4; left > 0; left--) await settle(undefined)
  expect(sent).toEqual(['a', 'b', 'c', 'new'])
})

test('a write that always fails holds up only what touches the same thing', async () => {
  const { queue, storage, sent, settle } = open({
    thingsOf: ({ id }) => [id[0] ?? ''],
    retry: (_, failed) => ({ ...failed, retryCount: failed.retryCount + 1 }),
  })
  void queue.add(write('a1', 1))
  await turn()
  await settle(new Error('fault'))
  void queue.add(write('a2', 2))
  void queue.add(write('b1', 3))
  await turn()
  expect(sent).toEqual(['a1', 'b1'])
  expect(await storage.get('tx:a1')).toContain('"retryCount":1')
})

test('a write that is slow to be deleted isn’t loaded and sent again', async () => {
  const storage = memoryStorage()
  const deleted = defer<void>()
  const slow: KeyValueStorage = { ...storage, delete: key => deleted.promise.then(() => storage.delete(key)) }
  const { queue, sent, settle } = open({ storage: slow })
  void queue.add(write('a', 1))
  await turn()
  await settle(undefined)
  await queue.load()
  const late = queue.load()
  deleted.resolve()
  await late
  await turn()
  expect(sent).toEqual(['a'])
})

test('sends only while this window leads, but what nobody else can find it sends itself', async () => {
  const { isLeader, announce, onLeadershipChange } = leadership()
  const election = { isLeader, onLeadershipChange, requestLeadership: async () => false, releaseLeadership: () => {} }
  const { queue, storage, sent, settle } = open({ election })
  await queue.started
  expect(await storeWrite(storage, write('for the leader', 1))).toBe(true)
  await queue.load()
  expect(sent).toEqual([])

  void queue.add(write('own', 2))
  await turn()
  await settle(undefined)
  expect(sent).toEqual(['own'])

  announce(true)
  await turn()
  expect(sent).toEqual(['own', 'for the leader'])
})

test('a rejected write is gone, wherever it was', async () => {
  const storage = memoryStorage()
  const stored = defer<void>()
  const late: KeyValueStorage = {
    ...storage,
    set: (key, value) => (key === 'tx:late' ? stored.promise : Promise.resolve()).then(() => storage.set(key, value)),
  }
  const { queue, sent, settle } = open({ storage: late })
  const outcomes = ['running', 'waiting', 'late'].map((id, age) => queue.add(write(id, age)).catch(String))
  await turn()
  const loading = queue.load()
  queue.reject(() => true, new Error('Session cleared'))
  void queue.add(write('new', 9))
  stored.resolve()
  await loading
  await turn()
  expect(await Promise.all(outcomes)).toEqual(Array(3).fill('Error: Session cleared'))
  await settle(undefined)
  expect(sent).toEqual(['running', 'new'])
  expect(await storage.keys()).toEqual([])
})

test('sends again what was asked before a lost connection came back, as soon as no late answer can be hoped for', async () => {
  vi.useFakeTimers()
  const sent: string[] = []
  const run = ({ id }: Write, signal: AbortSignal) => {
    sent.push(id)
    return sent.length > 1 ? Promise.resolve('taken') : orAborted(new Promise(() => {}), signal)
  }
  const { queue } = open({ run, retry: () => undefined })
  const outcome = queue.add(write('a', 1))
  await turn()
  loseConnection()
  findConnection()
  await vi.advanceTimersByTimeAsync(2_900)
  expect(sent).toEqual(['a'])
  await vi.advanceTimersByTimeAsync(1_100)
  expect(await outcome).toBe('taken')
  expect(sent).toEqual(['a', 'a'])
})
