import { expect, test } from 'vitest'
import { account } from '#modules/account/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { project } from '#modules/project/contract.ts'
import { server } from '#modules/server/contract.ts'
import { addProject } from './projects.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { url, post, signUp, letIn, change } = await startTestBackend()
const [ann, bo, cy] = [await signUp('ann'), await signUp('bo'), await signUp('cy')]
const { id: serverId } = await ann.call(server, 'create', { name: 'Shore', clientKey: 'k' })
letIn(serverId, bo)

type News = { readonly event: string; readonly payload: { readonly id?: string; readonly projectId?: string } }
async function heard(person: typeof ann): Promise<News[]> {
  const headers = { authorization: `Bearer ${person.token}` }
  return (await fetch(`${url}/streams/user/${person.id}?offset=-1`, { headers })).json()
}

test('a new name reaches who knows the person, and nobody else', async () => {
  await ann.call(account, 'setProfile', { id: ann.id, displayName: 'Ann' })
  const aboutAnn = async (person: typeof ann) =>
    (await heard(person)).filter(({ event, payload }) => event === 'acquaintanceChanged' && payload.id === ann.id)
      .length
  expect([await aboutAnn(bo), await aboutAnn(cy)]).toEqual([1, 0])
})

test('a deleted project is told to its members, and its coordinator hears nobody', async () => {
  const made = await ann.call(channel, 'create', { serverId, name: 'pier', kind: 'text' })
  const members = [ann, bo].map(({ id }) => ({
    id,
    kind: 'person' as const,
    rights: ['read' as const, 'write' as const],
  }))
  change(context => addProject(context, { id: made.id, name: 'Pier', members }))
  const say = async (messageId: string) =>
    (await post('/orpc/session/send', { projectId: made.id, messageId, text: 'Hello?' }, bo.token)).status
  await ann.call(channel, 'archive', { id: made.id, archived: true })
  expect(await say('m1')).toBe(200)
  await ann.call(project, 'retire', { id: made.id })
  await ann.call(project, 'remove', { id: made.id })
  expect(await say('m2')).toBe(403)
  expect(await heard(bo)).toContainEqual(
    expect.objectContaining({ event: 'left', payload: expect.objectContaining({ projectId: made.id }) }),
  )
})
