import { expect, onTestFinished, test, vi } from 'vitest'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { isLost } from '#src/host/drafts/lost-drafts.ts'
import { sendText } from '#src/host/drafts/sent-texts.ts'
import { dropText, findTexts } from '#src/host/drafts/text-records.ts'
import { createChatQueue } from './chat-queue.ts'

type Post = Parameters<ReturnType<typeof createChatQueue>['setPost']>[0]

function startQueue(post: Post, onSettled: (placeId: string) => Promise<unknown> = () => new Promise(() => {})) {
  const queue = createChatQueue({ onSettled })
  queue.setPost(post)
  queue.setUser('me')
  onTestFinished(async () => {
    await queue.outbox.clear()
    queue.outbox.dispose()
    defaultToaster.dismiss()
  })
  return queue
}
const refused = () => Promise.reject(new RpcError('NOT_ALLOWED', 'You are timed out.', 403))
const notSent = () => defaultToaster.toasts().filter(({ id }) => id.startsWith('not-sent:'))

test('messages go to the place of their room, with a key that stays the same over lost answers', async () => {
  const post = vi
    .fn<Post>()
    .mockRejectedValueOnce(new RpcError('UNAVAILABLE', 'Starting', 503))
    .mockResolvedValue({ id: 'm1' })
  const onSettled = vi.fn(async () => {})
  const { outbox, registerPlace } = startQueue(post, onSettled)
  registerPlace('d1', 'dm:d1')
  outbox.add('d1', { text: 'Hello', after: 0 })
  await expect.poll(() => onSettled.mock.calls, { timeout: 5000 }).toEqual([['dm:d1', 'm1']])
  const [first, second] = post.mock.calls.map(([message]) => message)
  expect(second).toEqual(first)
  expect(second).toMatchObject({ placeId: 'dm:d1', text: 'Hello' })
  // Nobody has drawn the place, and later nobody takes it for one that is still being sent.
  await expect.poll(() => outbox.items()).toEqual([])
})

test('a message with files that got no answer keeps its key over a reload', async () => {
  const keys: string[] = []
  const send = (page: ReturnType<typeof startQueue>, answer: Promise<unknown>, sent: string) =>
    page.outbox.keyed('channel:c1', key => (keys.push(key), answer), { sent })
  void send(startQueue(refused), new Promise(() => {}), 'crab.png')
  const next = startQueue(refused)
  for (const sent of ['crab.png', 'crab.png', 'shell.png']) await send(next, Promise.resolve(), sent)
  expect(keys.map(key => keys.indexOf(key))).toEqual([0, 0, 2, 3])
})

test('a failure is told once for each conversation that nobody watches', async () => {
  const { outbox, viewing } = startQueue(refused)
  const show = vi.fn()
  viewing.set('watched', 1)
  outbox.add('watched', { text: 'Here', after: 0 })
  for (const text of ['One', 'Two']) outbox.add('c1', { text, after: 0, where: { label: 'in #general', show } })
  await expect.poll(() => outbox.items().map(({ state }) => state)).toEqual(['failed', 'failed', 'failed'])
  expect(notSent()).toMatchObject([
    { title: "Your message in #general wasn't sent.", description: 'You are timed out.', action: { label: 'Show' } },
  ])
  expect(outbox.settle('c1', [], 'me').going).toMatchObject([{ text: 'One', state: 'failed' }, { text: 'Two' }])
  expect(outbox.settle('c1', [], 'somebody else').going).toEqual([])
})

test.each(['c1', 'dm:d1'])('the words for %s are offered when that is gone', async place => {
  const { outbox } = startQueue(() => Promise.reject(new RpcError('NOT_FOUND', 'No such place', 404)))
  const key = outbox.add(place.replace('dm:', ''), { text: 'Hello', after: 0 })
  sendText(place, 'Hello', undefined, key)
  await expect.poll(() => findTexts(isLost).map(({ text }) => text)).toEqual(['Hello'])
  findTexts(isLost).forEach(({ id }) => dropText(id))
})

test('a message keeps its row’s key when it is stored, also after it has left the queue', async () => {
  const { outbox } = startQueue(() => Promise.resolve({ id: 'm1' }))
  const key = outbox.add('c1', { text: 'Hello', after: 0 })
  await expect.poll(() => outbox.items()[0]?.posted).toBe('m1')
  const messages = [{ id: 'm1', author_id: 'me', text: 'Hello', created_at: Date.now() }]
  expect(outbox.settle('c1', [], 'me').going).toMatchObject([{ key }])
  expect(outbox.settle('c1', messages, 'me').going).toEqual([])
  outbox.commit('c1', messages, 'me')
  expect(outbox.items()).toEqual([])
  expect(outbox.settle('c1', messages, 'me').keyOf.get('m1')).toBe(key)
})
