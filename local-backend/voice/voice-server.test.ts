import { join } from 'node:path'
import { expect, test } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import { server } from '#modules/server/contract.ts'
import { voice } from '#modules/voice/contract.ts'
import { startBackend } from '../backend.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { post, signUp, letIn, stop, folder } = await startTestBackend()
const [ann, ben, eve] = [await signUp('ann'), await signUp('ben'), await signUp('eve')]
const { id: serverId } = await ann.call(server, 'create', { name: 'Harbour', clientKey: 'k' })
letIn(serverId, ben)
const { id: room } = await ann.call(channel, 'create', { serverId, name: 'Talk', kind: 'voice' })

const scopeId = `server:${serverId}`
const ask = (path: string, token?: string, body = {}) => post(`/api/voice/sfu/${path}?room=${room}`, body, token)

test('a voice session is for who sees the room, and for nobody else', async () => {
  expect((await ask('sessions/new')).status).toBe(401)
  expect((await ask('sessions/new', eve.token)).status).toBe(403)
  const { sessionId } = await (await ask('sessions/new', ann.token)).json()
  const pull = { tracks: [{ location: 'remote', sessionId: 'none', trackName: 'mic' }] }
  expect((await ask(`sessions/${sessionId}/tracks/new`, ben.token, pull)).status).toBe(404)
  const answer = await ask(`sessions/${sessionId}/tracks/new`, ann.token, pull)
  expect(await answer.json()).toMatchObject({ errorCode: 'not_found' })
})

test('whoever signs out is in no call any more', async () => {
  const cleo = await signUp('cleo')
  letIn(serverId, cleo)
  const { sessionId } = await (await ask('sessions/new', cleo.token)).json()
  const there = async () => (await ann.call(voice, 'roster', { scopeId })).rooms[room]?.length ?? 0
  await cleo.call(voice, 'join', { scopeId, roomId: room, sessionId })
  expect(await there()).toBe(1)
  await post('/api/auth/sign-out', {}, cleo.token)
  expect(await there()).toBe(0)
})

test('a call goes on when the backend starts again', async () => {
  const { sessionId } = await (await ask('sessions/new', ann.token)).json()
  await ann.call(voice, 'join', { scopeId, roomId: room, sessionId })
  await stop()
  const again = await startBackend({ file: join(folder, 'data.jsonl') })
  expect(again.call(ann.id, voice, 'roster', { scopeId }).rooms[room]).toMatchObject([{ sessionId }])
  await again.stop()
})
