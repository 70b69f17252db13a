import { expect, test } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import { member } from '#modules/member/contract.ts'
import { message } from '#modules/message/contract.ts'
import { server } from '#modules/server/contract.ts'
import { eraseAccount } from '../modules/erase-account.ts'
import { startTestBackend } from '../testing/test-backend.ts'

test('a server tells who came, and what its moderators did', async () => {
  const { signUp, change } = await startTestBackend()
  const [ann, bo] = [await signUp('ann'), await signUp('bo')]
  const { id: serverId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
  const [general] = (await ann.call(channel, 'list', { serverId })).items
  const placeId = `channel:${general?.id}` as const
  const told = async () =>
    (await ann.call(message, 'list', { placeId })).items.flatMap(row =>
      row.type === 'message' ? `${row.message.kind} ${row.message.text}` : [],
    )

  const { code } = await ann.call(member, 'makeInvite', { serverId })
  await bo.call(member, 'acceptInvite', { code })
  const { id } = await bo.call(message, 'send', { placeId, text: 'Buy my seeds' })
  await ann.call(message, 'remove', { id })
  const timeout = { serverId, memberId: bo.id, minutes: 5 }
  await ann.call(member, 'timeout', timeout)
  expect(await told()).toEqual(['joined bo joined the server.', 'moderated bo', 'moderated bo'])
  const last = (await ann.call(message, 'list', { placeId })).items.at(-1)
  expect(last).toMatchObject({ message: { data: { action: 'timeout', minutes: 5, target: 'bo' } } })
  await ann.call(message, 'restore', { id })
  expect(await told()).toEqual(['joined bo joined the server.', 'text Buy my seeds', 'moderated bo'])
  change(context => eraseAccount(context, bo.id, bo.id))
  expect((await told())[0]).toBe('joined ') // pages write who it was, who has no name any more
})
