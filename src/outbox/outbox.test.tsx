import { afterEach, expect, test, vi } from 'vitest'
import { randomId } from '#core/random-id.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { createLiveRecordsStore } from '#src/store/create-live-records-store.ts'
import { memoryStorage } from './key-value-storage.ts'
import { createOutbox, type Outbox, type OutboxOptions } from './outbox.ts'
import type { SendRequest } from './send-item.ts'

const ends: (() => void)[] = []
afterEach(() => {
  for (const end of ends.splice(0)) end()
  vi.restoreAllMocks()
})

/** A backend that takes what it is sent, or refuses while `problem` is set. */
function backend() {
  const taken: string[] = []
  const sendKeys: string[] = []
  const state = { taken, sendKeys, problem: '', answer: undefined as string | undefined, gate: Promise.resolve() }
  const send = async ({ payload, sendKey }: SendRequest) => {
    sendKeys.push(sendKey)
    await state.gate
    if (state.problem) throw new Error(state.problem)
    taken.push(String(payload.text))
    return state.answer
  }
  return Object.assign(state, { send })
}

/** Outboxes with elections and stores of their own stand for windows; equal names share everything. */
async function openWindow(name: string, { send }: Pick<OutboxOptions, 'send'>, options: Partial<OutboxOptions> = {}) {
  const store = createLiveRecordsStore({ dbName: name })
  const explain = (error: unknown) => {
    const problem = error instanceof Error ? error.message : ''
    return { problem, lost: problem === 'no answer' }
  }
  const outbox = createOutbox({ namespace: name, persistence: store, send, explain, ...options })
  const close = () => {
    outbox.dispose()
    store.close()
  }
  ends.push(close)
  await outbox.ready()
  return { outbox, store, close }
}

const shown = (outbox: Outbox) => outbox.items().map(({ payload, state }) => `${String(payload.text)} ${state}`)
const say = (outbox: Outbox, text: string, scope = 'general') => outbox.add(scope, { text })
function gate() {
  let open = () => {}
  const promise = new Promise<void>(resolve => (open = resolve))
  return { promise, open }
}

test('sends the items of a scope one after another, whatever another scope waits for', async () => {
  const server = backend()
  const stuck = gate()
  const sent: string[] = []
  const send = async ({ scope, payload }: SendRequest) => {
    sent.push(String(payload.text))
    if (scope === 'slow') await stuck.promise
  }
  const { outbox } = await openWindow(randomId(), { ...server, send })
  say(outbox, 'slow 1', 'slow')
  say(outbox, 'slow 2', 'slow')
  for (const text of ['1', '2', '3']) say(outbox, text)
  expect(outbox.items()).toHaveLength(5)
  await expect.poll(() => shown(outbox)).toEqual(['slow 1 sending', 'slow 2 sending'])
  expect(sent.filter(text => text !== 'slow 1')).toEqual(['1', '2', '3'])
  stuck.open()
  await expect.poll(() => shown(outbox)).toEqual([])
  expect(sent.at(-1)).toBe('slow 2')
})

test('one window sends for all, and every window hears of it', async () => {
  const name = randomId()
  const [first, second] = [backend(), backend()]
  const settled = vi.fn()
  const leader = await openWindow(name, first)
  const other = await openWindow(name, second, { onSettled: settled })
  const held = gate()
  first.gate = held.promise
  first.answer = 'm1'
  const key = say(other.outbox, 'hello')
  await expect.poll(() => shown(leader.outbox)).toEqual(['hello sending'])
  held.open()
  await expect.poll(() => other.outbox.items()[0]?.posted).toBe('m1')
  expect(leader.outbox.items()[0]?.posted).toBe('m1')
  expect(settled).toHaveBeenCalledExactlyOnceWith({ scope: 'general', key, posted: 'm1' })
  expect([first.taken, second.taken]).toEqual([['hello'], []])

  const listener = vi.fn()
  other.outbox.subscribe(listener)
  other.outbox.removeItems([key])
  expect(other.outbox.items()).toEqual([])
  expect(listener).not.toHaveBeenCalled()
})

test('when the leading window closes, the next one sends what is left', async () => {
  const name = randomId()
  const [down, up] = [backend(), backend()]
  down.problem = 'no answer'
  const leader = await openWindow(name, down)
  const other = await openWindow(name, up)
  say(leader.outbox, '1')
  await expect.poll(() => down.sendKeys).toHaveLength(1)
  say(other.outbox, '2')
  await expect.poll(() => shown(leader.outbox)).toHaveLength(2)
  say(leader.outbox, 'last words')
  leader.outbox.dispose()
  await expect.poll(() => up.taken).toEqual(['1', '2', 'last words'])
  await expect.poll(() => shown(other.outbox)).toEqual([])
  expect(up.sendKeys[0]).toBe(down.sendKeys[0])
})

test('other windows list only what is stored, since its own window may close before', async () => {
  const name = randomId()
  const server = backend()
  server.problem = 'no answer'
  const store = createLiveRecordsStore({ dbName: name })
  ends.push(() => store.close())
  const slow = { ...store.offlineStorage(name), set: () => gate().promise }
  const closing = await openWindow(name, server, { storage: slow })
  const other = await openWindow(name, server)
  say(closing.outbox, 'never stored')
  say(other.outbox, 'stored')
  await expect.poll(() => shown(closing.outbox)).toEqual(['never stored sending', 'stored sending'])
  expect(shown(other.outbox)).toEqual(['stored sending'])
})

test('what a closing page left behind is neither sent again nor shown as pending', async () => {
  const name = randomId()
  const server = backend()
  const store = createLiveRecordsStore({ dbName: name })
  ends.push(() => store.close())
  const storage = { ...store.offlineStorage(name) }
  const leader = await openWindow(name, server, { storage })
  const other = await openWindow(name, server)
  server.problem = 'refused'
  const refused = say(leader.outbox, 'refused')
  await expect.poll(() => shown(other.outbox)).toEqual(['refused failed'])
  storage.delete = async () => {}
  other.outbox.retry(refused)
  await expect.poll(() => server.sendKeys).toHaveLength(2)
  await expect.poll(() => shown(other.outbox)).toEqual(['refused failed'])
  server.problem = ''
  say(leader.outbox, 'sent')
  await expect.poll(() => server.taken).toEqual(['sent'])

  const late = await openWindow(name, server)
  expect(shown(late.outbox)).toEqual(['refused failed', 'sent sending'])
  leader.close()
  await expect.poll(() => shown(late.outbox)).toEqual(['refused failed'])
  expect(server.sendKeys).toHaveLength(3)
})

test('after a reload pending and failed items are there again and keep their send keys', async () => {
  const name = randomId()
  const server = backend()
  server.problem = 'refused'
  vi.spyOn(globalThis, 'reportError').mockReturnValue()
  const onFailed = vi.fn(() => {
    throw new Error('a broken listener')
  })
  const store = createLiveRecordsStore({ dbName: name })
  ends.push(() => store.close())
  const storage = { ...store.offlineStorage(name), delete: async () => {} } // the window closes before
  const before = await openWindow(name, server, { onFailed, storage })
  const failed = say(before.outbox, 'refused')
  await expect.poll(() => shown(before.outbox)).toEqual(['refused failed'])
  expect(onFailed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ key: failed, problem: 'refused' }))
  server.problem = 'no answer'
  say(before.outbox, 'pending')
  await expect.poll(() => server.sendKeys).toHaveLength(2)
  before.close()

  const held = gate()
  server.gate = held.promise
  server.problem = ''
  const { outbox } = await openWindow(name, server)
  expect(shown(outbox)).toEqual(['refused failed', 'pending sending'])
  outbox.retry(failed)
  expect(shown(outbox)).toEqual(['pending sending', 'refused sending'])
  held.open()
  await expect.poll(() => server.taken).toEqual(['pending', 'refused'])
  const [refusedKey, pendingKey] = server.sendKeys
  expect(server.sendKeys.slice(2)).toEqual([pendingKey, refusedKey])
})

test('a discarded item goes in every window, and its key can be used again', async () => {
  const name = randomId()
  const server = backend()
  server.problem = 'refused'
  const { outbox } = await openWindow(name, server)
  const other = await openWindow(name, server)
  other.outbox.add('general', { text: 'draft' }, { key: 'draft' })
  await expect.poll(() => shown(other.outbox)).toEqual(['draft failed'])
  other.outbox.discard('draft')
  await expect.poll(() => shown(outbox)).toEqual([])
  server.problem = ''
  other.outbox.add('general', { text: 'draft again' }, { key: 'draft' })
  await expect.poll(() => server.taken).toEqual(['draft again'])
})

test('a clear, also one of the whole store, empties the outbox in all windows and sends nothing from before', async () => {
  const name = randomId()
  const server = backend()
  server.problem = 'no answer'
  const one = await openWindow(name, server)
  const two = await openWindow(name, server)
  for (const clear of [() => two.outbox.clear(), () => two.store.clearAll()]) {
    say(one.outbox, 'old')
    say(two.outbox, 'old')
    await expect.poll(() => [one, two].flatMap(({ outbox }) => shown(outbox))).toHaveLength(4)
    say(two.outbox, 'just added')
    await clear()
    await expect.poll(() => [one, two].flatMap(({ outbox }) => shown(outbox))).toEqual([])
  }
  server.problem = ''
  say(one.outbox, 'new')
  await expect.poll(() => server.taken).toEqual(['new'])
  const { outbox } = await openWindow(name, server)
  expect(outbox.items()).toEqual([])
})

test('a clear that this window slept through takes only what is older', async () => {
  const server = backend()
  server.problem = 'no answer'
  const store = createLiveRecordsStore({ dbName: randomId() })
  ends.push(() => store.close())
  let hearClear = (_clearedAt?: number) => {}
  const persistence = { ...store, subscribeClear: (listener: typeof hearClear) => ((hearClear = listener), () => {}) }
  const { outbox } = await openWindow(randomId(), server, { persistence })
  const now = Date.now()
  outbox.add('general', { text: 'old' }, { now: now - 2000 })
  await expect.poll(() => server.sendKeys).toHaveLength(1)
  outbox.add('general', { text: 'new' }, { now })
  hearClear(now - 1000)
  expect(shown(outbox)).toEqual(['new sending'])
  server.problem = ''
  window.dispatchEvent(new Event('online'))
  await expect.poll(() => server.taken).toEqual(['new'])
})

test('a window whose storage no other window can read sends for itself, and never for the others', async () => {
  const name = randomId()
  const [alone, leader, lost] = [backend(), backend(), backend()]
  vi.spyOn(console, 'warn').mockReturnValue()
  const broken = vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new Error('no database')
  })
  const withoutDatabase = await openWindow(name, alone)
  broken.mockRestore()
  const ordinary = await openWindow(name, leader)
  const forgetful = await openWindow(name, lost, { storage: { ...memoryStorage(), get: async () => null } })
  for (const { outbox } of [withoutDatabase, ordinary, forgetful]) say(outbox, 'hello')
  await expect.poll(() => [alone.taken, leader.taken, lost.taken]).toEqual([['hello'], ['hello'], ['hello']])
})

test('what is written after the database has failed is sent in its order', async () => {
  const server = backend()
  const name = randomId()
  const persistence = createLiveRecordsStore({ dbName: name })
  ends.push(() => persistence.close())
  await persistence.isShared()
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockReturnValue()
  indexedDB.deleteDatabase(name)
  const broken = vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new Error('no room')
  })
  await expect.poll(() => persistence.isShared()).toBe(false)
  const { outbox } = await openWindow(randomId(), server, { persistence })
  for (const text of ['one', 'two']) say(outbox, text)
  await expect.poll(() => server.taken).toEqual(['one', 'two'])
  broken.mockRestore()
})

test('on a full disk every window sends what it can’t store, and says what is wrong', async () => {
  const name = randomId()
  const servers = [backend(), backend()]
  vi.spyOn(console, 'error').mockReturnValue()
  const store = createLiveRecordsStore({ dbName: name })
  ends.push(() => store.close())
  const set = () => Promise.reject(new DOMException('No room', 'QuotaExceededError'))
  const notices = () => defaultToaster.toasts().map(({ title, duration }) => [title, duration])
  for (const server of servers) {
    const { outbox } = await openWindow(name, server, { storage: { ...store.offlineStorage(name), set } })
    server.problem = 'no answer'
    say(outbox, 'hello')
    await expect.poll(() => server.sendKeys).toHaveLength(1)
    await expect.poll(notices).toEqual([["This computer's disk is full.", Infinity]])
    server.problem = ''
    window.dispatchEvent(new Event('online'))
    await expect.poll(() => server.taken).toEqual(['hello'])
  }
  await expect.poll(notices).toEqual([["This computer's disk is full.", 5000]])
})

test('an older window’s word that an item was sent counts, also without its send key', async () => {
  const name = randomId()
  const { outbox } = await openWindow(name, { send: () => new Promise(() => {}) })
  const key = say(outbox, 'Hi')
  const other = new BroadcastChannel(name)
  ends.push(() => other.close())
  other.postMessage({ type: 'done', scope: 'general', key, posted: undefined, sentAt: Date.now() + 1000 })
  await expect.poll(() => shown(outbox)).toEqual([])
})
