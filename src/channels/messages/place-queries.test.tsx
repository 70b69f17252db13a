import { expect, test, vi } from 'vitest'
import type { ChannelThread } from '#modules/channel/data.ts'
import { sampleChannel } from '#modules/testing/sample-rows.ts'
import { RpcError } from '#src/backend/backend.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { type FakePlaces, fakePlaces, ME } from '../testing/fake-places.ts'
import { useChannelThreads, useForumPosts } from './use-channel-threads.ts'
import { usePins } from './use-pins.ts'
import { useThreadInfo } from './use-thread-info.ts'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

/** Answers what the hook gives now. */
function use<Value>({ backend }: FakePlaces, useValue: () => Value) {
  let latest: { readonly value: Value } | undefined
  function Screen() {
    latest = { value: useValue() }
    return null
  }
  renderWith(backend, <Screen />, ME)
  return () => latest?.value
}

function placesWithThreads() {
  const places = fakePlaces()
  places.channels.push(sampleChannel('c1'), sampleChannel('c2'))
  places.fill('channel:c2', 3)
  const at = new Date().toISOString()
  const thread = (id: string, messageId: string, own: Partial<ChannelThread> = {}): ChannelThread => ({
    id,
    serverId: 's1',
    parentId: 'c2',
    messageId,
    name: id,
    createdBy: 'ana',
    count: 4,
    archived: false,
    pinned: false,
    createdAt: at,
    updatedAt: at,
    ...own,
  })
  places.threads.push(thread('t1', 'm1', { tags: ['boats', 'tide'], mark: 'rocket:blue' }), thread('t2', 'gone'))
  return places
}

test.each([false, true])('pins show newest first, without the deleted (picked out: refused %s)', async isRefused => {
  const places = placesWithThreads()
  const { backend } = places
  const list = backend.answers['message.list']
  backend.answers['message.list'] = input => {
    if (isRefused && input.ids) throw new RpcError('INVALID_INPUT', 'No such field', 400)
    return list?.(input)
  }
  for (const messageId of ['m1', 'm3', 'gone']) {
    await backend.client.call('channel.pin', { placeId: 'channel:c2', messageId, pinned: true })
  }
  const pins = use(places, () => usePins('c2'))
  const ids = () => pins()?.data?.messages.map(({ id }) => id)
  await expect.poll(ids).toEqual(['m3', 'm1'])
  expect(pins()?.data?.canPin).toBe(true)
  await backend.client.call('channel.pin', { placeId: 'channel:c2', messageId: 'm3', pinned: false })
  await expect.poll(ids).toEqual(['m1'])
})

test.each([
  [new RpcError('FORBIDDEN', 'This channel is private.', 403), 0],
  [new RpcError('RATE_LIMITED', 'Slow down.', 429), 0],
  [new RpcError('INTERNAL', 'HTTP 404', 404), 2],
])('after %o, pins are read one by one only if that can help', async (refusal, asked) => {
  const places = placesWithThreads()
  const { backend } = places
  for (const messageId of ['m1', 'm3']) {
    await backend.client.call('channel.pin', { placeId: 'channel:c2', messageId, pinned: true })
  }
  const refuse = vi.fn(() => {
    throw refusal
  })
  backend.answers['message.list'] = refuse
  use(places, () => usePins('c2'))
  await expect.poll(() => refuse.mock.calls).toHaveLength(1)
  expect(places.calls('message.get')).toHaveLength(asked)
})

test('threads know the message that they began with; a forum shows those with all the tags', async () => {
  const places = placesWithThreads()
  const threads = use(places, () => ({
    all: useChannelThreads('c2'),
    tagged: useForumPosts('c2', ['tide'], 5),
    first: useForumPosts('c2', [], 1),
  }))
  await expect.poll(() => threads()?.all.data?.map(({ starter }) => starter?.text)).toEqual(['Message 1', undefined])
  expect(threads()?.tagged.data).toMatchObject({ posts: [{ id: 't1' }], done: true })
  expect(threads()?.first.data).toMatchObject({ posts: [{ id: 't1' }], done: false })

  const asked = places.calls('message.list').length
  const [t1] = places.threads
  if (t1) places.threads.unshift({ ...t1, id: 't3', messageId: 'm2' })
  places.backend.publish('servers:s1:channels', 'threadChanged', places.threads[0])
  await expect.poll(() => threads()?.first.data?.posts).toMatchObject([{ id: 't3', starter: { text: 'Message 2' } }])
  expect(places.calls('message.list').slice(asked)).toMatchObject([{ ids: ['m2'] }])
})

test('a thread stays while the list fails, and is gone only when its channel doesn’t have it', async () => {
  const places = placesWithThreads()
  const { backend } = places
  const list = backend.answers['channel.listThreads']
  const thread = use(places, () => useThreadInfo('s1', 'c2', 't1'))
  await expect
    .poll(() => thread()?.info)
    .toMatchObject({ parentId: 'c2', mark: { icon: 'rocket', color: 'blue' }, starter: { text: 'Message 1' } })
  await backend.client.call('message.remove', { id: 'm1', placeId: 'channel:c2' })
  await expect.poll(() => thread()?.info?.starter).toBeUndefined()

  backend.answers['channel.listThreads'] = () => {
    throw new TypeError('Failed to fetch')
  }
  const before = places.calls('channel.listThreads').length
  thread()?.refetch()
  await expect.poll(() => places.calls('channel.listThreads').length).toBeGreaterThan(before)
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(thread()?.info).toMatchObject({ id: 't1' })

  places.threads.length = 0
  if (list) backend.answers['channel.listThreads'] = list
  await expect.poll(() => thread()?.info, { timeout: 5000 }).toBeNull()
})
