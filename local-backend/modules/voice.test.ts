import { afterAll, expect, test, vi } from 'vitest'
import { account } from '#modules/account/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { member } from '#modules/member/contract.ts'
import { message } from '#modules/message/contract.ts'
import { server } from '#modules/server/contract.ts'
import { voice } from '#modules/voice/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn } = await startTestBackend()
const [ann, bo] = [await signUp('ann'), await signUp('bo')]
const { id: serverId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
letIn(serverId, bo)
const { id: roomId } = await ann.call(channel, 'create', { serverId, name: 'Shed', kind: 'voice' })
const scopeId = `server:${serverId}`
const join = (person: typeof ann, sessionId: string, more = {}) =>
  person.call(voice, 'join', { scopeId, roomId, sessionId, ...more })
const there = async () => (await ann.call(voice, 'roster', { scopeId })).rooms[roomId]?.map(({ name }) => name) ?? []

const later = (ms: number) => vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + ms })
afterAll(() => vi.useRealTimers())

test('who is in a room stays while they are heard of, and a session that ended doesn’t come back', async () => {
  await bo.call(account, 'setProfile', { id: bo.id, displayName: ' ' }) // no name
  await join(ann, 'a')
  await join(bo, 'b', { name: 'ann', muted: true })
  await join(bo, 'b')
  const { rooms } = await ann.call(voice, 'roster', { scopeId })
  expect(rooms[roomId]).toMatchObject([{ name: 'ann' }, { name: 'bo', muted: true }])
  await expect(join(ann, 'b')).rejects.toMatchObject({ code: 'FORBIDDEN' })
  expect(await bo.call(voice, 'leave', { scopeId, sessionId: 'b' })).toMatchObject({ left: true })
  await expect(join(bo, 'b')).rejects.toMatchObject({ code: 'SESSION_ENDED' })
  later(61_000)
  expect(await there()).toEqual([])
})

test('who turns on the microphone no longer only listens', async () => {
  expect(await join(ann, 'l', { tracks: { listening: true } })).toMatchObject({ listening: true })
  expect(await join(ann, 'l')).toMatchObject({ listening: true })
  expect(await join(ann, 'l', { tracks: { mic: 'm' } })).toMatchObject({ listening: false })
  await ann.call(voice, 'leave', { scopeId, sessionId: 'l' })
})

test('a moderator mutes, moves and disconnects', async () => {
  await join(bo, 'b2', { tracks: { mic: 'm', camera: 'c' } })
  const target = { scopeId, userId: bo.id }
  const heard = async () => (await ann.call(voice, 'sfuTracks', { scopeId, roomId })).map(({ tracks }) => tracks)
  await expect(bo.call(voice, 'moderate', { ...target, serverMuted: false })).rejects.toMatchObject({ status: 403 })
  await ann.call(voice, 'moderate', { ...target, serverMuted: true })
  expect(await join(bo, 'b2')).toMatchObject({ serverMuted: true })
  expect(await heard()).toEqual([{ camera: 'c' }])
  await ann.call(voice, 'moderate', { ...target, serverMuted: false })
  expect(await heard()).toEqual([{ mic: 'm', camera: 'c' }])
  const room = (name: string, more = {}) => ann.call(channel, 'create', { serverId, name, kind: 'voice', ...more })
  const attic = await room('Attic', { private: true })
  const there = { ...target, roomId: attic.id, roomName: 'Attic' }
  await expect(ann.call(voice, 'move', there)).rejects.toMatchObject({ status: 403 })
  const { move } = await ann.call(voice, 'move', { ...target, roomId: (await room('Porch')).id, roomName: 'Porch' })
  expect(await bo.call(voice, 'myModeration', { scopeId })).toMatchObject({ move: { roomName: 'Porch' } })
  expect(await bo.call(voice, 'ackMove', { scopeId, at: move?.at ?? 0 })).toMatchObject({ cleared: true })
  expect(await ann.call(voice, 'disconnect', target)).toMatchObject({ disconnectedSessions: ['b2'] })
  await expect(ann.call(voice, 'disconnect', target)).rejects.toMatchObject({ code: 'NOT_IN_VOICE' })
})

test('a call that nobody answered stays in the chat', async () => {
  const chat = await ann.call(directChat, 'open', { members: [{ id: bo.id, kind: 'person' }] })
  const room = { scopeId: chat.placeId, roomId: chat.placeId }
  const said = async () => (await bo.call(message, 'list', { placeId: chat.placeId })).items.length
  for (const end of [
    () => ann.call(voice, 'decline', room),
    () => ann.call(voice, 'leave', { scopeId: chat.placeId, sessionId: 'unanswered' }),
  ]) {
    const before = await said()
    await ann.call(voice, 'join', { ...room, sessionId: 'unanswered' })
    await ann.call(voice, 'ring', room)
    await end()
    expect(await said()).toBe(before + 1)
  }
})

test('a call brings its chat to the front, also from the archive', async () => {
  const open = async (...others: (typeof ann)[]) =>
    ann.call(directChat, 'open', { members: others.map(({ id }) => ({ id, kind: 'person' as const })) })
  const { id, placeId } = await open(bo)
  await ann.call(directChat, 'archive', { id, archived: true })
  const eve = await signUp('eve')
  letIn(serverId, eve)
  await open(bo, eve)
  await ann.call(voice, 'ring', { scopeId: placeId, roomId: placeId })
  expect((await bo.call(directChat, 'mine', { limit: 1 })).items).toMatchObject([{ id, archived: false }])
})

test('a ring ends when somebody answers or declines it', async () => {
  const { placeId } = await ann.call(directChat, 'open', { members: [{ id: bo.id, kind: 'person' }] })
  const room = { scopeId: placeId, roomId: placeId }
  const ring = async () => (await bo.call(voice, 'roomState', room)).ring
  await ann.call(voice, 'ring', room)
  await ann.call(voice, 'join', { ...room, sessionId: 'lost' })
  await ann.call(voice, 'join', { ...room, sessionId: 'a' })
  await ann.call(voice, 'leave', { scopeId: placeId, sessionId: 'lost' })
  expect(await ring()).toMatchObject({ by: ann.id })
  expect(await bo.call(voice, 'ring', room)).toBeNull()
  expect(await bo.call(voice, 'decline', room)).toMatchObject({ cleared: true })
  await ann.call(voice, 'ring', room)
  await bo.call(voice, 'join', { ...room, sessionId: 'b' })
  expect(await ring()).toBeNull()
})

test('a ring goes on for the others of a group, until all have declined it', async () => {
  const cy = await signUp('cy')
  letIn(serverId, cy)
  const others = [bo, cy]
  const { placeId } = await ann.call(directChat, 'open', {
    members: others.map(({ id }) => ({ id, kind: 'person' as const })),
  })
  const room = { scopeId: placeId, roomId: placeId }
  const hear = () =>
    Promise.all([ann, ...others].map(async who => (await who.call(voice, 'roomState', room)).ring !== null))
  await ann.call(voice, 'ring', room)
  await bo.call(voice, 'decline', room)
  expect(await hear()).toEqual([true, false, true])
  await cy.call(voice, 'decline', room)
  expect(await hear()).toEqual([false, false, false])
})

test('the voice time of a month has a limit that no caller raises', async () => {
  const windows = ['long', 'of another window']
  for (const sessionId of windows) await join(ann, sessionId)
  for (let minute = 0; minute < 4; minute++) {
    later(45_000)
    for (const sessionId of windows) await join(ann, sessionId)
  }
  expect(await ann.call(voice, 'usage', { scopeId, capHours: 1000 })).toMatchObject({ capHours: 50, over: false })
  const open = { scopeId, roomId, sessionId: 's', capHours: 0.04 }
  await expect(ann.call(voice, 'sfuOpen', open)).rejects.toMatchObject({ code: 'CAP_EXCEEDED' })
  await ann.call(voice, 'sfuOpen', { ...open, capHours: 0.06 })
  const asked = { scopeId, sessionId: 's', pulls: ['elsewhere'] }
  expect(await ann.call(voice, 'sfuAuthorize', asked)).toEqual({ allowed: false })
  expect(await ann.call(voice, 'sfuAuthorize', { ...asked, pulls: [] })).toEqual({ allowed: true, roomId })
})

test('nobody joins with the connection of somebody else, or ends it by naming it in a room of their own', async () => {
  const own = await bo.call(server, 'create', { name: 'Own', clientKey: 'own' })
  const den = await bo.call(channel, 'create', { serverId: own.id, name: 'Den', kind: 'voice' })
  const opened = { scopeId, roomId, sessionId: 'connected' }
  await ann.call(voice, 'sfuOpen', opened)
  await expect(bo.call(voice, 'join', opened)).rejects.toMatchObject({ code: 'FORBIDDEN' })
  const named = { ...opened, scopeId: own.placeId, roomId: den.id }
  await bo.call(voice, 'join', named)
  await bo.call(voice, 'leave', named)
  expect(await ann.call(voice, 'sfuAuthorize', opened)).toMatchObject({ allowed: true })
  // Else it would outlast a ban.
  await bo.call(voice, 'sfuOpen', { ...opened, sessionId: 'own' })
  await expect(bo.call(voice, 'sfuOpen', { ...named, sessionId: 'own' })).rejects.toMatchObject({ code: 'FORBIDDEN' })
})

test('a call ends with its channel and with its server, and for whoever leaves that', async () => {
  const ends = {
    async channel() {
      for (const archived of [true, false]) await ann.call(channel, 'archive', { id: roomId, archived })
    },
    async server() {
      for (const archived of [true, false]) await ann.call(server, 'archive', { id: serverId, archived })
    },
    membership: () => bo.call(member, 'leave', { serverId }),
  }
  for (const [name, end] of Object.entries(ends)) {
    await join(bo, `until the ${name} ends`)
    const unlisted = { scopeId, roomId, sessionId: `connected until the ${name} ends` }
    await bo.call(voice, 'sfuOpen', unlisted)
    expect(await there()).toContain('bo')
    await end()
    expect(await there(), name).not.toContain('bo')
    expect(await bo.call(voice, 'sfuAuthorize', unlisted), name).toEqual({ allowed: false })
  }
})

test('a call of two ends for whoever is blocked in it', async () => {
  const dee = await signUp('dee')
  letIn(serverId, dee)
  const { placeId } = await ann.call(directChat, 'open', { members: [{ id: dee.id, kind: 'person' }] })
  for (const person of [ann, dee]) {
    await person.call(voice, 'join', { scopeId: placeId, roomId: placeId, sessionId: person.name })
  }
  await ann.call(account, 'block', { id: ann.id, blockedId: dee.id })
  const { rooms } = await ann.call(voice, 'roster', { scopeId: placeId })
  expect(rooms[placeId]).toMatchObject([{ name: 'ann' }])
})
