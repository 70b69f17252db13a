import { beforeAll, expect, test } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import { message } from '#modules/message/contract.ts'
import { readState } from '#modules/read-state/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, url } = await startTestBackend()
const [ann, bo] = [await signUp('ann'), await signUp('bo')]
let serverId: string
beforeAll(async () => {
  ;({ id: serverId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' }))
  letIn(serverId, bo)
})
const add = (name: string, more = {}) => ann.call(channel, 'create', { serverId, name, kind: 'text', ...more })
const names = async (person: typeof ann, more = {}) =>
  (await person.call(channel, 'list', { serverId, ...more })).items.map(({ name }) => name)

const read = async (stream: string, { token } = bo) =>
  (await fetch(`${url}/streams/${stream}`, { headers: { authorization: `Bearer ${token}` } })).json()

test('channels are made once a key, moved, and put away', async () => {
  const seeds = await add('seeds', { key: 'k1' })
  expect(await add('seeds', { key: 'k1' })).toEqual(seeds)
  const tools = await add('tools')
  await expect(bo.call(channel, 'rename', { id: tools.id, name: 'x' })).rejects.toMatchObject({ code: 'NOT_ALLOWED' })

  await ann.call(channel, 'move', { id: tools.id, after: null, category: 'Shed' })
  expect(await names(bo)).toEqual(['tools', 'general', 'seeds'])
  await ann.call(channel, 'move', { id: tools.id, after: seeds.id })
  expect(await names(bo)).toEqual(['general', 'seeds', 'tools'])
  expect(await ann.call(channel, 'get', { id: tools.id })).toMatchObject({ category: 'Shed' })

  await ann.call(channel, 'archive', { id: tools.id, archived: true })
  expect(await names(bo)).toEqual(['general', 'seeds'])
  expect(await names(bo, { includeArchived: true })).toEqual(['general', 'seeds', 'tools'])
  // What was unread there counts no more.
  expect((await read(`user/${bo.id}`)).at(-1)).toMatchObject({ topic: `members:${bo.id}:inbox`, event: 'removed' })
  // As a whole server is marked read.
  await bo.call(readState, 'markRead', { placeId: `channel:${tools.id}` })
})

test('a channel made private is gone for those who aren’t let in', async () => {
  const { id } = await add('plans')
  await ann.call(channel, 'configure', { id, private: true, tags: ['a'] })
  expect(await ann.call(channel, 'configure', { id, tags: null })).not.toHaveProperty('tags')
  expect(await names(bo)).not.toContain('plans')
  await expect(bo.call(channel, 'get', { id })).rejects.toMatchObject({ code: 'NOT_FOUND' })

  const scope = `/streams/entity/${encodeURIComponent(`places:channel:${id}:messages`)}`
  expect(await read(`user/${bo.id}`)).toContainEqual({ kind: 'scope_revoked', scope, reason: 'Access revoked' })
  await ann.call(channel, 'rename', { id, name: 'Bo’s birthday' })
  expect((await read(`server/${serverId}`, ann)).at(-1)).toMatchObject({ payload: { id, name: 'Bo’s birthday' } })
  // He hears that he was put out, and nothing else.
  const about = (await read(`server/${serverId}`)).filter((item: unknown) => JSON.stringify(item).includes(id))
  expect(about).toMatchObject([{ event: 'revoked', payload: { subject: `user:${bo.id}` } }])
  // Nor how it was called before, once it is open again.
  await ann.call(channel, 'configure', { id, private: false })
  expect(JSON.stringify(await read(`server/${serverId}`))).not.toContain('plans')
})

test('threads count what is said in them, and a message wakes an archived one', async () => {
  const { id: parentId } = await add('ideas')
  const { id: messageId } = await bo.call(message, 'send', { placeId: `channel:${parentId}`, text: 'A pond?' })
  const thread = { serverId, parentId, messageId, name: 'Pond' }
  const { id } = await bo.call(channel, 'createThread', thread)
  expect(await ann.call(channel, 'createThread', thread)).toMatchObject({ id })
  const { id: answerId } = await bo.call(message, 'send', { placeId: `channel:${id}`, text: 'Or a lake?' })
  const inThread = bo.call(channel, 'createThread', { ...thread, parentId: id, messageId: answerId })
  await expect(inThread).rejects.toMatchObject({ code: 'NOT_FOUND' })
  await bo.call(channel, 'updateThread', { id, archived: true })
  expect((await ann.call(channel, 'listThreads', { serverId, parentId })).items).toEqual([])
  await ann.call(message, 'send', { placeId: `channel:${id}`, text: 'Yes!' })
  expect((await ann.call(channel, 'listThreads', { serverId, parentId })).items).toMatchObject([{ id, count: 2 }])
})

test('a pin is set or flipped by who moderates the channel', async () => {
  const { id } = await add('rules')
  const placeId = `channel:${id}` as const
  const { id: messageId } = await bo.call(message, 'send', { placeId, text: 'Water daily' })
  await expect(bo.call(channel, 'pin', { messageId })).rejects.toMatchObject({ code: 'NOT_ALLOWED' })
  const pin = async (pinned?: boolean) => (await ann.call(channel, 'pin', { messageId, pinned })).pinned
  expect([await pin(true), await pin(true)]).toEqual([true, true])
  expect((await bo.call(channel, 'pins', { placeId })).items).toEqual([{ placeId, messageId, by: ann.id }])
  expect([await pin(), await pin()]).toEqual([false, true])
  const { items } = await bo.call(message, 'list', { placeId })
  expect(items.map(row => row.type === 'message' && row.message.kind)).toEqual(['text', 'pinned', 'pinned'])
})
