import { expect, test } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import { message } from '#modules/message/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { url, signUp, letIn } = await startTestBackend()

test('a fresh page gets its person’s places, and offsets that go on right behind them', async () => {
  const [ann, bo] = [await signUp('ann'), await signUp('bo')]
  const { id } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
  letIn(id, bo)
  const [general] = (await ann.call(channel, 'list', { serverId: id })).items
  const say = (text: string) => ann.call(message, 'send', { placeId: `channel:${general?.id}`, text })
  await say('Hello')

  const as = { headers: { authorization: `Bearer ${bo.token}` } }
  const answer = await (await fetch(`${url}/api/bootstrap`, as)).json()
  expect(answer).toMatchObject({
    isOperator: false,
    profile: { id: bo.id, authId: answer.authId },
    servers: [{ id }],
    dms: [],
    unread: [{ unread: 1 }],
    notices: [{ text: 'Hello' }],
    recentMessages: { [general?.id ?? '']: [{ type: 'message', message: { text: 'Hello' } }] },
  })

  await say('More')
  const path = `/streams/entity/${encodeURIComponent(`places:channel:${general?.id}:messages`)}`
  const next = await fetch(`${url}${path}?offset=${answer.offsets[path]}`, as)
  expect(await next.json()).toMatchObject([{ payload: { text: 'More' } }])
  expect((await fetch(`${url}/api/bootstrap`)).status).toBe(401)
})
