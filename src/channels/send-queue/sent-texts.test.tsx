import { afterEach, expect, test } from 'vitest'
import { randomId } from '#core/random-id.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { sendText } from '#src/host/drafts/sent-texts.ts'
import { dropText, findTexts, keepText } from '#src/host/drafts/text-records.ts'
import { endSession } from '#src/lib/session-scope.ts'
import { readStored } from '#src/lib/stored-text.ts'
import { createLiveRecordsStore } from '#src/store/create-live-records-store.ts'
import type { KeyValueStorage, LiveRecordsStore } from '#src/store/live-records-store.ts'
import { createChatQueue } from './chat-queue.ts'

const ends: (() => void)[] = []
afterEach(() => {
  for (const end of ends.splice(0)) end()
  for (const { id } of findTexts(() => true)) dropText(id)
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
    for (const text of findTexts(({ state }) => state === 'sent')) keepText({ ...text, by: 'an earlier page' })
  }
  ends.push(end)
  await outbox.ready()
  return {
    outbox,
    end,
    /** What the composer does at Enter. */
    send(text: string) {
      setDraft('c1', text)
      sendText('c1', text, undefined, outbox.add('c1', { text, after: 0 }))
    },
    queued: () => outbox.items().map(({ payload }) => payload.text),
  }
}

/** `later` is written after Enter. */
test.each([
  { when: 'before a message is stored', isWritten: false, later: '', after: ['Hello'] },
  { when: 'before a message is stored', isWritten: false, later: 'And', after: ['Hello\nAnd'] },
  { when: 'just when a message is stored', isWritten: true, later: '', after: ['', 'Hello'] },
  { when: 'just when a message is stored', isWritten: true, later: 'And', after: ['And', 'Hello'] },
])('a window that ends $when leaves it in one place: $after', async ({ isWritten, later, after }) => {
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
  expect([getDraft('c1'), ...page.queued()]).toEqual(['', 'Hello'])
  await storing.promise
  setDraft('c1', later)
  page.end()

  const next = await startPage(name)
  await expect.poll(() => [getDraft('c1'), ...next.queued()]).toEqual(after)
})

test('what still waits when the session ends is in its field again, and told; sent again it is the same', async () => {
  const page = await startPage(randomId())
  page.send('One')
  await expect.poll(() => page.queued()).toEqual(['One'])
  const sendKeys = () => page.outbox.items().map(({ sendKey }) => sendKey)
  const [sendKey] = sendKeys()
  endSession()
  expect(getDraft('c1')).toBe('One')
  expect(readStored('unanswered:c1')).toMatch(/^(?!.*One).*hash/)
  await expect.poll(() => defaultToaster.toasts().map(({ title }) => title)).toEqual(["1 message wasn't sent."])
  defaultToaster.dismiss()
  page.send('One')
  page.send('One')
  expect(sendKeys()).toEqual([sendKey, sendKey, expect.not.stringContaining(sendKey ?? '')])
})
