import { afterEach, expect, test } from 'vitest'
import { randomId } from '#core/random-id.ts'
import { getDraft, keepUntilStored, setDraft } from '#src/host/drafts/drafts.ts'
import { getPreferences } from '#src/host/preferences/preferences.ts'
import { createLiveRecordsStore } from '#src/store/create-live-records-store.ts'
import type { KeyValueStorage, LiveRecordsStore } from '#src/store/live-records-store.ts'
import { createChatQueue } from './chat-queue.ts'

const ends: (() => void)[] = []
afterEach(() => {
  for (const end of ends.splice(0)) end()
  setDraft('c1', '')
})

const never = () => new Promise<never>(() => {})

/** A queue as a page has it. The backend answers nothing. */
async function startPage(dbName: string, storageOf = (storage: KeyValueStorage) => storage) {
  const store = createLiveRecordsStore({ dbName })
  const offlineStorage: LiveRecordsStore['offlineStorage'] = name => storageOf(store.offlineStorage(name))
  const { outbox, setPost } = createChatQueue({ persistence: { ...store, offlineStorage }, onSettled: never })
  setPost(never)
  const end = () => {
    outbox.dispose()
    store.close()
  }
  ends.push(end)
  await outbox.ready()
  return {
    outbox,
    end,
    /** What the composer does at Enter. */
    send(text: string) {
      setDraft('c1', text)
      const messageKey = outbox.add('c1', { text, after: 0 })
      keepUntilStored('c1', text, { messageKey, stored: outbox.stored(messageKey) })
      setDraft('c1', '')
    },
    queued: () => outbox.items().map(({ payload }) => payload.text),
  }
}
const hidePage = () => window.dispatchEvent(new PageTransitionEvent('pagehide'))

test.each([
  { when: 'before a message is stored', isWritten: false, after: { draft: 'Hello\nAnd', queued: [] } },
  { when: 'before it knows that a message is stored', isWritten: true, after: { draft: 'And', queued: ['Hello'] } },
])('what is sent in a window that ends $when is there once', async ({ isWritten, after }) => {
  const name = randomId()
  const storing = Promise.withResolvers<void>()
  const page = await startPage(name, storage => ({
    ...storage,
    async set(key, value) {
      if (isWritten) await storage.set(key, value)
      storing.resolve()
      await never()
    },
  }))
  page.send('Hello')
  expect([getDraft('c1'), page.queued()]).toEqual(['', ['Hello']])
  setDraft('c1', 'And')
  await storing.promise
  hidePage()
  page.end()

  const next = await startPage(name)
  await expect.poll(() => ({ draft: getDraft('c1'), queued: next.queued() })).toEqual(after)
  expect(Object.values(getPreferences().drafts)).toEqual([after.draft])
})

test('the stored copy of a draft goes as soon as its message is stored', async () => {
  const name = randomId()
  const page = await startPage(name)
  setDraft('c1', 'Hello')
  hidePage()
  page.send('Hello')
  expect(getPreferences().drafts).not.toEqual({})
  await expect.poll(() => getPreferences().drafts).toEqual({})
  page.end()
  expect((await startPage(name)).queued()).toEqual(['Hello'])
  expect(getDraft('c1')).toBe('')
})
