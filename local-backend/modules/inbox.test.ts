import { expect, test } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { inbox } from '#modules/inbox/contract.ts'
import { message } from '#modules/message/contract.ts'
import { readState } from '#modules/read-state/contract.ts'
import { server } from '#modules/server/contract.ts'
import { operators } from '../people/accounts.ts'
import { addProject } from '../places/projects.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, change, call, url } = await startTestBackend()
const [ann, bo] = [await signUp('ann'), await signUp('bo')]
change(context => {
  operators(context.store).put(ann.id, true)
  const members = [{ id: bo.id, kind: 'person' as const, rights: ['read' as const] }]
  for (const id of ['p-1', 'p-2', 'p-22']) addProject(context, { id, name: id, members })
})

const at = (minute: number) => `2026-11-27T12:0${minute}:00.000Z`
const open = (key: string, minute: number, placeId = 'p-1/thread/th-1') => {
  const about = { userId: bo.id, key, kind: 'ask' as const, title: `${key} ${minute}`, placeId, thingId: key }
  return call(ann.id, inbox, 'open', { ...about, at: at(minute) })
}
const settle = (key: string, minute: number) =>
  call(ann.id, inbox, 'settle', { userId: bo.id, key, at: at(minute) }).cleared
const titles = (state: 'open' | 'cleared' = 'open') =>
  call(bo.id, inbox, 'mine', { state }).items.map(({ title }) => title)

test('the newest event for a thing wins, in whatever order they come', () => {
  expect(() => call(bo.id, inbox, 'settle', { userId: bo.id, key: 'x', at: at(1) })).toThrow('Not allowed')
  open('a', 2)
  open('a', 1)
  open('a', 2)
  expect(titles()).toEqual(['a 2'])
  expect([settle('a', 1), settle('a', 3), settle('a', 3)]).toEqual([false, true, false])
  open('a', 3)
  expect(titles()).toEqual([])
  open('a', 4)
  expect([settle('b', 5), open('b', 4).state, open('b', 6).state]).toEqual([false, 'cleared', 'open'])
  expect(titles()).toEqual(['b 6', 'a 4'])
  expect(call(bo.id, inbox, 'clear', { key: 'a' })).toMatchObject({ state: 'cleared' })
  expect([call(bo.id, inbox, 'clearAll', {}), call(bo.id, inbox, 'count', {})]).toEqual([{ cleared: 1 }, { open: 0 }])
  expect(titles('cleared')).toEqual(['b 6', 'a 4'])
})

test('what belonged to a removed project never comes back', () => {
  open('c', 1, 'p-2')
  open('d', 1, 'p-22')
  const remove = () => call(ann.id, inbox, 'remove', { userId: bo.id, projectId: 'p-2' })
  expect([remove(), remove()]).toEqual([{ removed: 1 }, { removed: 0 }])
  open('c', 9, 'p-2')
  expect(titles()).toEqual(['d 1'])
})

test('a mention waits until the person has read it', async () => {
  await bo.call(inbox, 'clearAll')
  letIn((await ann.call(server, 'create', { name: 'Both', clientKey: 'k' })).id, bo)
  const { placeId } = await ann.call(directChat, 'open', { members: [{ id: bo.id, kind: 'person' }] })
  const { id } = await ann.call(message, 'send', { placeId, text: 'Look,\n@bo' })
  const { items } = await bo.call(inbox, 'mine')
  expect(items).toMatchObject([{ kind: 'mention', title: 'Look, @bo', placeId, thingId: id }])
  await ann.call(message, 'remove', { id })
  expect(await bo.call(inbox, 'count')).toEqual({ open: 0 })
  await ann.call(message, 'restore', { id })
  expect(await bo.call(inbox, 'count')).toEqual({ open: 1 })
  await bo.call(readState, 'markRead', { placeId })
  expect(await bo.call(inbox, 'count')).toEqual({ open: 0 })

  // Named by an edit, as long as they haven't read past it.
  const edit = (messageId: string, text = 'For @bo') => ann.call(message, 'edit', { id: messageId, text })
  const say = async () => (await ann.call(message, 'send', { placeId, text: 'For all' })).id
  const read = await say()
  await bo.call(readState, 'markRead', { placeId })
  await edit(read)
  expect(await bo.call(inbox, 'count')).toEqual({ open: 0 })
  const unread = await say()
  for (const text of ['For @bo', 'For @ann', 'For @bo']) await edit(unread, text)
  expect(await bo.call(inbox, 'count')).toEqual({ open: 1 })
})

test('open windows hear that an item went, or came back, without words that were taken back', async () => {
  const { id: serverId } = call(ann.id, server, 'create', { name: 'Pier', clientKey: 'pier' })
  letIn(serverId, bo)
  const { id } = call(ann.id, channel, 'create', { serverId, name: 'plans', kind: 'text' })
  const placeId = `channel:${id}` as const
  const say = (text: string) => call(ann.id, message, 'send', { placeId, text }).id
  let offset = 'now'
  const news = async () => {
    const headers = { authorization: `Bearer ${bo.token}` }
    const answer = await fetch(`${url}/streams/user/${bo.id}?offset=${offset}`, { headers })
    offset = answer.headers.get('stream-next-offset') ?? ''
    const items = (await answer.json()) as { topic?: string; event: string; payload: { title?: string } }[]
    return items.flatMap(({ topic, event, payload }) => (topic?.endsWith(':inbox') ? [[event, payload.title]] : []))
  }
  await news()
  const [edited, removed] = [say('@bo one'), say('@bo two')]
  call(ann.id, message, 'edit', { id: edited, text: 'Never mind' })
  call(ann.id, message, 'remove', { id: removed })
  const gone = ['cleared', '…']
  expect(await news()).toEqual([gone, gone])

  // What was read meanwhile waits no longer when it comes back.
  say('Three')
  call(bo.id, readState, 'markRead', { placeId })
  call(ann.id, message, 'restore', { id: removed })
  expect(await news()).toEqual([])

  for (const isPrivate of [true, false]) {
    call(ann.id, channel, 'configure', { id, private: isPrivate })
    expect(await news()).toEqual([['removed', undefined]])
  }
})
