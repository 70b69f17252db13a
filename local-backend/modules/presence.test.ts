import { afterEach, expect, test, vi } from 'vitest'
import { eventually } from '#core/testing/eventually.ts'
import { account } from '#modules/account/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { member } from '#modules/member/contract.ts'
import { presence } from '#modules/presence/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, url } = await startTestBackend()
const [ann, bo, cy] = [await signUp('ann'), await signUp('bo'), await signUp('cy')]
const { placeId: scopeId, id } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
letIn(id, bo)
afterEach(() => vi.useRealTimers())

const online = async (at = scopeId) => (await bo.call(presence, 'snapshot', { scopeId: at })).online
const newsAt = async (at: string): Promise<{ event: string }[]> => {
  const stream = `${url}/streams/entity/${encodeURIComponent(`presence:${at}`)}`
  return (await fetch(stream, { headers: { authorization: `Bearer ${bo.token}` } })).json()
}

test('somebody is there through any window, and away when all of them are gone', async () => {
  const beat = (session: string, idle: boolean) => ann.call(presence, 'heartbeat', { scopeId, session, idle })
  await beat('one', true)
  await beat('two', false)
  expect(await online()).toEqual([{ userId: ann.id, idle: false }])
  const leave = (session: string) => ann.call(presence, 'goOffline', { scopeId, session })
  expect(await leave('two')).toEqual({ scopeId, userId: ann.id, online: true, idle: true })
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 71_000 })
  expect(await online()).toEqual([])
  await expect(cy.call(presence, 'snapshot', { scopeId })).rejects.toMatchObject({ code: 'FORBIDDEN' })
})

test('whoever is blocked doesn’t see whether the other one is there', async () => {
  await ann.call(presence, 'heartbeat', { scopeId, session: 'one', idle: false })
  const block = { id: ann.id, blockedId: bo.id }
  await ann.call(account, 'block', block)
  expect(await online()).toEqual([])
  await ann.call(account, 'unblock', block)
  expect(await online()).toEqual([{ userId: ann.id, idle: false }])
  await ann.call(presence, 'goOffline', { scopeId, session: 'one' })
})

test('people may keep from those of a public server that they are there', async () => {
  const { placeId } = await ann.call(directChat, 'open', { members: [{ id: bo.id, kind: 'person' }] })
  for (const at of [scopeId, placeId])
    await ann.call(presence, 'heartbeat', { scopeId: at, session: 'one', idle: false })
  const seen = async () => [await online(), await online(placeId)].map(({ length }) => length)
  await ann.call(server, 'setVisibility', { id, visibility: 'public' })
  expect(await seen()).toEqual([1, 1])
  const told = (await newsAt(scopeId)).length
  await ann.call(account, 'setProfile', { id: ann.id, dmPublic: false })
  expect(await seen()).toEqual([0, 0])
  // Pages ask again at news.
  expect(await newsAt(scopeId)).toHaveLength(told + 1)
  await ann.call(server, 'setVisibility', { id, visibility: 'private' })
  expect(await seen()).toEqual([1, 1])
  for (const at of [scopeId, placeId]) await ann.call(presence, 'goOffline', { scopeId: at, session: 'one' })
})

test('who looks at something else in an open window is there', async () => {
  const closing = new AbortController()
  const headers = { authorization: `Bearer ${ann.token}` }
  const wait = fetch(`${url}/streams/user/${ann.id}?offset=now&live=long-poll`, { headers, signal: closing.signal })
  await eventually(async () => expect(await online()).toEqual([{ userId: ann.id, idle: false }]))

  const other = await bo.call(server, 'create', { name: 'Book club', clientKey: 'k' })
  const { code } = await bo.call(member, 'makeInvite', { serverId: other.id })
  await ann.call(member, 'acceptInvite', { code })
  expect(await newsAt(other.placeId)).toMatchObject([{ payload: { userId: ann.id, online: true } }])
  closing.abort()
  await wait.catch(() => {}) // it may have had its answer
})

test('typing, cursors and anchors are told, and end', async () => {
  const connectionId = 'c-1'
  await ann.call(presence, 'type', { scopeId, name: 'Bo' })
  await ann.call(presence, 'moveCursor', { scopeId, connectionId, name: 'Ann', x: 0.4, y: 0.6 })
  await ann.call(presence, 'setAnchor', { scopeId, botKey: 'b', name: 'Scout', target: 'card:1', ttlMs: 1000 })
  const full = await bo.call(presence, 'snapshot', { scopeId })
  expect(full).toMatchObject({ typing: [{ name: 'ann' }], cursors: [{ bot: false }], anchors: [{ id: 'b' }] })

  expect(await ann.call(presence, 'stopTyping', { scopeId })).toMatchObject({ typing: false })
  const leave = async (person: typeof ann) =>
    (await person.call(presence, 'leaveCursor', { scopeId, connectionId })).cleared
  expect([await leave(bo), await leave(ann), await leave(ann)]).toEqual([false, true, false])
  expect((await ann.call(presence, 'clearAnchor', { scopeId, botKey: 'b' })).cleared).toBe(true)
  const empty = { typing: [], cursors: [], anchors: [] }
  expect(await bo.call(presence, 'snapshot', { scopeId })).toMatchObject(empty)

  const stream = `${url}/streams/entity/${encodeURIComponent(`presence:${scopeId}`)}`
  const read = (person: typeof ann) => fetch(stream, { headers: { authorization: `Bearer ${person.token}` } })
  const items: { event: string }[] = await (await read(bo)).json()
  expect(items.slice(-6).map(({ event }) => event)).toEqual([
    'typingChanged',
    'cursorMoved',
    'anchorChanged',
    'typingChanged',
    'cursorLeft',
    'anchorCleared',
  ])
  expect((await read(cy)).status).toBe(403)
})
