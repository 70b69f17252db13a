import { afterEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { createLiveRecordsStore, type LiveRecordsStoreOptions } from './create-live-records-store.ts'
import type { LiveRecordsStore } from './live-records-store.ts'

const open: LiveRecordsStore[] = []
let dbName = 'store-test-0'
let tests = 0

/** Each store stands for one window; those of one test share a database. */
function openWindow(options: LiveRecordsStoreOptions = {}) {
  const store = createLiveRecordsStore({ dbName, ...options })
  open.push(store)
  return store
}

/** All that the window's listeners hear, in order. */
function listen(store: LiveRecordsStore) {
  const heard: unknown[] = []
  store.subscribe('task.Task', ({ type }) => heard.push(`records ${type}`))
  store.subscribeView('task.list:{}', ({ type }) => heard.push(`view ${type}`))
  store.subscribeClear(time => heard.push(time === undefined ? 'wiped' : 'cleared'))
  return heard
}

const task = (key: string, version = 1) => ({ key, version, row: { id: key } })
const keysOf = async (store: LiveRecordsStore) => (await store.loadCollection('task.Task')).map(row => row.key)

afterEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
  for (const store of open.splice(0)) store.close()
  indexedDB.deleteDatabase(dbName)
  dbName = `store-test-${++tests}`
})

test('a reload finds what was stored', async () => {
  const before = openWindow()
  await before.saveRecords('task.Task', [task('a'), task('b')])
  await before.saveRecords('card.Card', [task('c')])
  await before.deleteRecords('task.Task', ['b'])
  await before.setView('task.list:{}', ['a'])
  await before.setMeta('person', { id: 'p1' })
  await before.setOffsets({ '/streams/user/p1': '12', '/streams/server/s1': '' })
  await before.offlineStorage('chat').set('tx:1', 'hello')
  await before.offlineStorage('chats').set('tx:2', 'other')
  before.close()

  const after = openWindow()
  expect(await after.loadCollection('task.Task')).toMatchObject([
    { id: 'task.Task::a', collection: 'task.Task', key: 'a', version: 1, row: { id: 'a' } },
  ])
  expect(after.getCachedView('task.list:{}')).toBeUndefined()
  await after.loadViews()
  expect(after.getCachedView('task.list:{}')).toMatchObject({ data: ['a'] })
  expect(await after.getMeta('person')).toMatchObject({ value: { id: 'p1' } })
  expect(await after.getOffset('/streams/user/p1')).toBe('12')
  expect(await after.getOffset('/streams/server/s1')).toBeUndefined()
  expect(await after.offlineStorage('chat').keys()).toEqual(['tx:1'])
  expect(await after.offlineNamespaces()).toEqual(['chat', 'chats'])
  await after.offlineStorage('chat').clear()
  expect(await after.offlineStorage('chat').get('tx:1')).toBeNull()
  expect(await after.offlineStorage('chats').get('tx:2')).toBe('other')
  expect(await after.isShared()).toBe(true)
  expect(await before.loadCollection('task.Task')).toEqual([])
})

test('windows hear of each other’s changes, and of their own only where they ask', async () => {
  const [first, second] = [openWindow(), openWindow()]
  const [here, there] = [listen(first), listen(second)]

  await first.saveRecords('task.Task', [task('a'), task('b')])
  void first.setView('task.list:{}', ['a', 'b'], { notifyLocal: true })
  expect(here).toEqual(['view upsert'])
  await first.setView('task.list:{}', ['b'])
  await first.deleteWhere(row => row.key === 'a')
  await first.deleteViewsWhere(view => view.id.startsWith('task.'))

  expect(here).toEqual(['view upsert', 'records delete', 'view delete'])
  await expect
    .poll(() => there)
    .toEqual(['records upsert', 'view upsert', 'view upsert', 'records delete', 'view delete'])
  expect(await keysOf(second)).toEqual(['b'])
  expect(second.getCachedView('task.list:{}')).toBeUndefined()
})

test('what only one window forgets stays on the screens of the others', async () => {
  const [first, second] = [openWindow(), openWindow()]
  const there = listen(second)
  await first.saveRecords('task.Task', [task('a')])
  await first.setView('task.list:{}', ['a'])
  await first.deleteWhere(() => true, { onlyHere: true })
  await first.deleteViewsWhere(() => true, { onlyHere: true })
  expect(await keysOf(second)).toEqual([])
  await first.saveRecords('task.Task', [task('b')])
  await expect.poll(() => there).toEqual(['records upsert', 'view upsert', 'records upsert'])
})

test('what somebody does is stored before the copies that wait', async () => {
  const window = openWindow()
  await window.loadViews()
  let copied = 0
  const copies = Array.from({ length: 30 }, async (_, index) => {
    await window.setView(`task.list:${index}`, [])
    copied++
  })
  await window.offlineStorage('chat').set('tx:1', 'hello')
  expect(copied).toBeLessThan(5)
  await Promise.all(copies)
})

test('a view written while it is read stays the newer one', async () => {
  const before = openWindow()
  await before.setViews([
    { id: 'x', data: 'old' },
    { id: 'y', data: 'old' },
  ])
  const after = openWindow({ channelName: 'apart' })
  const reads = [after.loadViews(), after.getView('x')]
  void after.setView('x', 'new')
  void after.deleteView('y')
  await Promise.all(reads)
  expect(after.getCachedView('x')?.data).toBe('new')
  expect(after.getCachedView('y')).toBeUndefined()
})

test('a late answer or word of another window replaces no newer view, unless the clock was set back', async () => {
  const store = openWindow()
  await store.setView('x', 'new')
  await store.setView('x', 'asked before', { askedAt: Date.now() - 1000 })
  expect((await openWindow().getView('x'))?.data).toBe('new')
  const other = new BroadcastChannel(`${dbName}:sync`)
  const hear = async (data: string) => {
    const views = ['x', data].map(id => ({ id, data, updatedAt: Date.now() - 1000 }))
    other.postMessage({ kind: 'view', sender: 'other', change: { type: 'upsert', views } })
    await eventually(() => expect(store.getCachedView(data)).toBeDefined())
    return store.getCachedView('x')?.data
  }
  expect(await hear('old')).toBe('new')
  const now = Date.now.bind(Date)
  vi.spyOn(Date, 'now').mockImplementation(() => now() - 3_600_000)
  expect(await hear('newer')).toBe('newer')
  other.close()
})

test('a clear empties every window, and nothing from before it comes back', async () => {
  const [first, second] = [openWindow(), openWindow()]
  const there = listen(second)
  await first.saveRecords('task.Task', [task('old')])
  await second.setView('task.list:{}', ['old'])
  await eventually(() => expect(there.splice(0)).toEqual(['records upsert']))

  const clearing = first.clearAll()
  const late = [first.saveRecords('task.Task', [task('late')]), second.saveRecords('task.Task', [task('late')])]
  const read = first.loadCollection('task.Task')
  await clearing
  expect(Date.now()).toBeGreaterThan(first.lastClearAt())
  await Promise.all(late)

  expect(await read).toEqual([])
  expect(second.getCachedView('task.list:{}')).toBeUndefined()
  expect(there).toEqual(['records clear', 'view clear', 'wiped'])
  expect(await first.getMeta('__clear_epoch__')).toBeUndefined()
  await first.saveRecords('task.Task', [task('new')])
  expect(await keysOf(second)).toEqual(['new'])
})

test('a window that slept through a clear learns of it with its next write', async () => {
  const asleep = openWindow({ channelName: 'asleep' })
  await asleep.setView('task.list:{}', ['old'])
  const heard = listen(asleep)
  await openWindow().clearAll()

  await asleep.saveRecords('task.Task', [task('new')])
  expect(heard).toEqual(['records clear', 'view clear', 'cleared', 'records upsert'])
  expect(asleep.getCachedView('task.list:{}')).toBeUndefined()
  expect(await keysOf(asleep)).toEqual(['new'])
})

test('an old clear neither disturbs a new window nor, with the clock set back, blocks it', async () => {
  const before = openWindow()
  await before.clearAll()
  const now = Date.now.bind(Date)
  vi.spyOn(Date, 'now').mockImplementation(() => now() - 3_600_000)

  await before.saveRecords('task.Task', [task('a')])
  expect(await keysOf(before)).toEqual(['a'])

  const after = openWindow()
  const heard = listen(after)
  await after.saveRecords('task.Task', [task('b')])
  expect(await keysOf(after)).toEqual(['a', 'b'])
  expect(heard).toEqual([])
  await after.clearAll()
  await expect.poll(() => keysOf(before)).toEqual([])
})

test('a clear that never ends holds up other windows for 5 seconds', async () => {
  const store = openWindow()
  await store.saveRecords('task.Task', [task('a')])
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const gone = new BroadcastChannel(`${dbName}:sync`)
  const message = { kind: 'clearing', sender: 'gone', clearId: '1', sentAt: Date.now() }
  gone.postMessage(message)
  gone.postMessage(message)
  for (const kind of ['collection', 'clearing']) gone.postMessage({ kind, sender: 'gone' }) // without the rest
  gone.close()
  await expect.poll(() => store.clearGeneration()).toBe(1)

  const waiting = vi.fn()
  const read = store.getMeta('person').then(waiting)
  vi.advanceTimersByTime(4500)
  await new Promise(requestAnimationFrame)
  expect(waiting).not.toHaveBeenCalled()
  vi.advanceTimersByTime(500)
  await read
  expect(store.clearGeneration()).toBe(2)
  expect(await keysOf(store)).toEqual(['a'])
})

test.each(['is missing', 'is of a newer version'])(
  'where the database %s, a window keeps unsent entries',
  async state => {
    vi.spyOn(console, 'warn').mockReturnValue()
    if (state === 'is missing') vi.stubGlobal('indexedDB', undefined)
    else {
      const newer = indexedDB.open(dbName, 99)
      await eventually(() => newer.result.close())
    }
    const store = openWindow()
    vi.unstubAllGlobals()

    await store.offlineStorage('chat').set('tx:1', 'hello')
    await store.offlineStorage('bot').set('tx:2', 'other')
    expect(await store.isShared()).toBe(false)
    expect(await store.offlineStorage('chat').keys()).toEqual(['tx:1'])
    expect(await store.offlineStorage('chat').get('tx:1')).toBe('hello')

    await store.saveRecords('task.Task', [task('a')])
    expect(await store.loadCollection('task.Task')).toEqual([])
    await store.setView('x', 1)
    await store.deleteViewsWhere(view => view.id === 'x')
    expect(store.getCachedView('x')).toBeUndefined()
    await store.clearAll()
    expect(await store.offlineStorage('bot').keys()).toEqual([])
  },
)

test('a connection that the browser ended is opened again, if not at once then later', async () => {
  const opened = vi.spyOn(indexedDB, 'open')
  const store = openWindow()
  await store.saveRecords('task.Task', [task('a')])
  const database: IDBDatabase = opened.mock.results[0]?.value.result
  database.close()
  database.dispatchEvent(new Event('close'))
  opened.mockImplementationOnce(() => {
    throw new Error('the storage has failed')
  })
  await expect(store.saveRecords('task.Task', [task('b')])).rejects.toThrow('the storage has failed')
  await store.saveRecords('task.Task', [task('b')])
  expect(await keysOf(store)).toEqual(['a', 'b'])
})

test.each([
  { what: 'upgraded', change: () => indexedDB.open(dbName, 99), left: ['a', 'b'] },
  { what: 'deleted', change: () => indexedDB.deleteDatabase(dbName), left: ['b'] },
])('a window goes on when another page has $what the database', async ({ change, left }) => {
  const store = openWindow()
  await store.saveRecords('task.Task', [task('a')])
  const request = change()
  await eventually(() => expect(request.readyState).toBe('done'))
  if (request.result) request.result.close()
  await store.saveRecords('task.Task', [task('b')])
  expect(await keysOf(store)).toEqual(left)
  expect(await store.isShared()).toBe(true)
})

test('where another page holds up the upgrade, a window goes on without the database', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const old = indexedDB.open(dbName, 1)
  await eventually(() => expect(old.readyState).toBe('done'))
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const store = openWindow()
  const stored = store.offlineStorage('chat').set('tx:1', 'hello')
  vi.advanceTimersByTime(10_000)
  await stored
  expect([await store.isShared(), await store.offlineStorage('chat').get('tx:1')]).toEqual([false, 'hello'])
  old.result.close()
})

test('rows of another schema go when the database is opened', async () => {
  const before = openWindow()
  await before.saveRecords('task.Task', [task('a')])
  await before.setMeta('snapshot', 1)
  before.close()

  const after = openWindow({ schemaEpoch: 2 })
  expect(await keysOf(after)).toEqual([])
  expect(await after.getMeta('snapshot')).toMatchObject({ value: 1 })
  await after.saveRecords('task.Task', [task('b')])
  after.close()
  expect(await keysOf(openWindow({ schemaEpoch: 2 }))).toEqual(['b'])
})
