import { EventEmitter } from 'node:events'
import { afterEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { channel } from '#modules/channel/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { message } from '#modules/message/contract.ts'
import { readState } from '#modules/read-state/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../local-backend/testing/test-backend.ts'
import { connectCloud } from './cloud.ts'
import type { NewMessageNotice, UnreadRoom } from './cloud/unread-places.ts'

const backend = await startTestBackend()
const [ann, bo] = [await backend.signUp('ann'), await backend.signUp('bo')]
const { id: serverId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
backend.letIn(serverId, bo)
const [general] = (await ann.call(channel, 'list', { serverId })).items
const seeds = await ann.call(channel, 'create', { serverId, name: 'seeds', kind: 'text' })
const chat = await ann.call(directChat, 'open', { members: [{ id: bo.id, kind: 'person' }] })
const say = (placeId: ChatPlaceId, text: string) => ann.call(message, 'send', { placeId, text })

let cloud: { close(): void } | undefined
afterEach(() => {
  cloud?.close()
  vi.useRealTimers()
})

function connect() {
  const session = {
    account: new EventEmitter<{ change: [] }>(),
    token: vi.fn(async (): Promise<string | null> => bo.token),
  }
  const onUnread = vi.fn<(rooms: readonly UnreadRoom[] | null) => void>()
  const onNew = vi.fn<(notice: NewMessageNotice) => void>()
  cloud = connectCloud({ backend: backend.url, session, onUnread, onNew })
  const rooms = () => onUnread.mock.lastCall?.[0]
  return { session, onUnread, onNew, rooms }
}

test('what waits at the start is counted; what comes later is also told, once', async () => {
  await say(`channel:${general?.id}`, 'Hello @bo')
  await say(`channel:${seeds.id}`, 'Hello @bo')
  await say(chat.placeId, 'Hi')
  const { onNew, rooms } = connect()
  const garden = { id: serverId, title: 'Garden club', path: `/channels/${serverId}/${seeds.id}`, mention: true }
  const direct = { id: chat.placeId, title: 'Direct message', path: `/channels/dms/${chat.id}`, mention: true }
  await eventually(() => expect(rooms()).toEqual([direct, garden]))

  await say(`channel:${general?.id}`, 'Are you there, @bo?')
  await eventually(() => expect(onNew).toHaveBeenCalled())
  expect(rooms()).toEqual([{ ...garden, path: `/channels/${serverId}/${general?.id}` }, direct])
  await say(chat.placeId, 'Hey')
  await eventually(() => expect(onNew).toHaveBeenCalledTimes(2))
  expect(onNew.mock.calls).toMatchObject([
    [{ room: serverId, title: 'Garden club', author: 'ann', channel: general?.name, text: 'Are you there, @bo?' }],
    [{ room: chat.placeId, title: 'ann', path: `/channels/dms/${chat.id}`, channel: null, text: 'Hey' }],
  ])
})

test('a mention in a thread is told, and leads to the thread beside its channel', async () => {
  const starter = await say(`channel:${seeds.id}`, 'Who waters on Sunday?')
  const parentId = seeds.id
  const thread = await bo.call(channel, 'createThread', { parentId, serverId, messageId: starter.id, name: 'Sunday' })
  const { onNew, rooms } = connect()
  await eventually(() => expect(rooms()).toBeTruthy())
  await say(`channel:${thread.id}`, 'You do, @bo')
  await eventually(() => expect(onNew).toHaveBeenCalledOnce())
  const path = `/channels/${serverId}/${parentId}?thread=${thread.id}`
  expect(onNew.mock.calls).toMatchObject([[{ path, channel: 'seeds', text: 'You do, @bo' }]])
  expect(rooms()?.find(({ id }) => id === serverId)).toMatchObject({ path, mention: true })
  await bo.call(readState, 'markRead', { placeId: `channel:${thread.id}` })
  await bo.call(readState, 'markRead', { placeId: `channel:${parentId}` })
})

test('somebody in many servers hears of the newest one too', async () => {
  const cleo = await backend.signUp('cleo')
  for (let number = 1; number <= 20; number++) {
    backend.letIn((await ann.call(server, 'create', { name: `Club ${number}`, clientKey: `club ${number}` })).id, cleo)
  }
  const newest = await ann.call(server, 'create', { name: 'Newest club', clientKey: 'newest' })
  backend.letIn(newest.id, cleo)
  const [lobby] = (await ann.call(channel, 'list', { serverId: newest.id })).items
  await say(`channel:${lobby?.id}`, 'Hello @cleo')
  const { session, rooms } = connect()
  session.token.mockResolvedValue(cleo.token)
  session.account.emit('change')
  await eventually(() => expect(rooms()).toMatchObject([{ title: 'Newest club', mention: true }]))
})

test('a start before the network is there catches up, and follows what comes then', async () => {
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response('<h1>Sign in to this network</h1>', { status: 401 }))
  backend.fault({ path: '/orpc/readState/mine', cut: 'before' })
  backend.fault({ path: '/orpc/readState/mine', status: 401 })
  backend.fault({ path: '/api/auth/get-session', status: 503 })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { onNew, rooms } = connect()
  const hasRooms = (count: number) =>
    eventually(() => {
      vi.advanceTimersByTime(5_000)
      expect(rooms()).toHaveLength(count)
    })
  await hasRooms(2)
  await bo.call(readState, 'markRead', { placeId: chat.placeId })
  await hasRooms(1)
  expect(onNew).not.toHaveBeenCalled()

  backend.fault({ path: '/orpc/channel/list', status: 503 })
  await say(`channel:${seeds.id}`, 'Back again, @bo?')
  await eventually(() => {
    vi.advanceTimersByTime(5_000)
    expect(onNew).toHaveBeenCalledOnce()
  })
  expect(rooms()).toHaveLength(1)
})

test('an answer that comes after the person has left is dropped', async () => {
  const { session, onUnread, rooms } = connect()
  await eventually(() => expect(rooms()).toHaveLength(1))
  backend.fault({ path: '/orpc/readState/notices', delayMs: 100 })
  session.account.emit('change')
  session.token.mockResolvedValue(null)
  session.account.emit('change')
  onUnread.mockClear()
  await new Promise(resolve => setTimeout(resolve, 200))
  expect(onUnread).not.toHaveBeenCalled()
})

test('nothing is unread once the session has ended elsewhere', async () => {
  const dora = await backend.signUp('dora')
  backend.letIn(serverId, dora)
  await say(`channel:${general?.id}`, 'Hello @dora')
  const { session, rooms } = connect()
  session.token.mockResolvedValue(dora.token)
  session.account.emit('change')
  await eventually(() => expect(rooms()).toHaveLength(1))
  const headers = { authorization: `Bearer ${dora.token}`, 'content-type': 'application/json', origin: backend.url }
  await fetch(`${backend.url}/api/auth/sign-out`, { method: 'POST', headers, body: '{}' })
  await eventually(() => expect(rooms()).toBeNull())
})
