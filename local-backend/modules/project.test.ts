import { expect, test } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import { project } from '#modules/project/contract.ts'
import { server } from '#modules/server/contract.ts'
import { addProject } from '../places/projects.ts'
import { addCredits, walletOf } from '../places/wallets.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, change } = await startTestBackend()
const [ann, bo, cy] = [await signUp('ann'), await signUp('bo'), await signUp('cy')]
const code = (value: string) => expect.objectContaining({ code: value })

test('a project is renamed and ended by those who may write in it', async () => {
  for (const [id, rights] of [
    ['p-1', ['read', 'write']],
    ['p-2', ['read']],
  ] as const) {
    change(context => {
      const members = [{ id: ann.id, kind: 'person' as const, rights: [...rights] }]
      addProject(context, { id, name: 'Über uns!', members })
    })
  }
  expect(await ann.call(project, 'rename', { id: 'p-1', name: 'New' })).toMatchObject({ slug: 'uber-uns', version: 2 })
  await expect(ann.call(project, 'rename', { id: 'p-2', name: 'New' })).rejects.toEqual(code('FORBIDDEN'))
  await expect(bo.call(project, 'rename', { id: 'p-1', name: 'New' })).rejects.toEqual(code('NOT_FOUND'))
  expect((await ann.call(project, 'list', {})).map(({ id }) => id)).toEqual(['p-1', 'p-2'])
  for (const _ of [1, 2]) {
    expect(await ann.call(project, 'retire', { id: 'p-1' })).toMatchObject({ state: 'archived', version: 3 })
  }
})

test('its members let others in and out, and take it away when it has ended', async () => {
  await expect(ann.call(project, 'create', { name: '!?' })).rejects.toEqual(code('NAME_HAS_NO_LETTERS'))
  const { id } = await ann.call(project, 'create', { name: 'Pier' })
  const stranger = ann.call(project, 'addMember', { id, memberId: cy.id, kind: 'person' })
  await expect(stranger).rejects.toEqual(code('FORBIDDEN'))
  letIn((await ann.call(server, 'create', { name: 'Both', clientKey: 'both' })).id, bo)
  const seen = () => bo.call(project, 'get', { id })
  await expect(seen()).rejects.toEqual(code('NOT_FOUND'))
  await ann.call(project, 'addMember', { id, memberId: bo.id, kind: 'person' })
  expect(await seen()).toMatchObject({ members: [{ id: ann.id }, { id: bo.id, rights: ['read', 'write'] }] })
  const out = () => ann.call(project, 'removeMember', { id, memberId: bo.id })
  await out()
  await expect(out()).rejects.toEqual(code('NOT_A_MEMBER'))

  const remove = () => ann.call(project, 'remove', { id })
  await expect(remove()).rejects.toEqual(code('NOT_ENDED'))
  await ann.call(project, 'retire', { id })
  const credits = { eventId: 'gift', walletId: `project:${id}`, by: bo.id, micros: 5, how: 'bought' } as const
  change(context => addCredits(context, credits))
  expect([await remove(), await remove()]).toEqual([{ removed: 1 }, { removed: 0 }])
  expect(change(({ store }) => walletOf(store, bo.id).boughtMicros)).toBe(5)
})

test('whoever works in a server’s project changes its goal and icon, and sets it aside', async () => {
  const { id: serverId } = await ann.call(server, 'create', { name: 'Harbour', clientKey: 'harbour' })
  letIn(serverId, bo)
  const { id } = await ann.call(channel, 'create', { serverId, name: 'pier', kind: 'text' })
  const setGoal = () => bo.call(channel, 'setTopic', { id, topic: 'Stand' })
  await expect(setGoal()).rejects.toEqual(code('NOT_ALLOWED'))
  const rights = ['read' as const, 'write' as const]
  const members = [ann, bo].map(person => ({ id: person.id, kind: 'person' as const, rights }))
  change(context => addProject(context, { id, name: 'Pier', members }))
  const demoted = bo.call(project, 'addMember', { id, memberId: ann.id, kind: 'person', rights: ['read'] })
  await expect(demoted).rejects.toEqual(code('FORBIDDEN'))
  await setGoal()
  await bo.call(channel, 'configure', { id, mark: '⚓' })
  expect(await bo.call(channel, 'archive', { id, archived: true })).toMatchObject({ topic: 'Stand', mark: '⚓' })
  expect(await bo.call(channel, 'archive', { id, archived: false })).toMatchObject({ archived: false })
  const twice = ['read' as const, 'read' as const]
  const own = await bo.call(project, 'addMember', { id, memberId: bo.id, kind: 'person', rights: twice })
  expect(own.members).toContainEqual({ id: bo.id, kind: 'person', rights: ['read'] })
})

test('a server’s templates are its members’', async () => {
  const { id, placeId: scopeId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
  letIn(id, bo)
  const template = await bo.call(project, 'saveTemplate', { scopeId, name: 'App', setup: {} })
  expect(template).toMatchObject({ description: '', setup: { triggers: [], models: [] } })
  expect(await ann.call(project, 'listTemplates', { scopeId })).toEqual([template])
  await expect(cy.call(project, 'getTemplate', { scopeId, id: template.id })).rejects.toEqual(code('FORBIDDEN'))
  const remove = () => ann.call(project, 'deleteTemplate', { scopeId, id: template.id })
  await remove()
  await expect(remove()).rejects.toEqual(code('TEMPLATE_NOT_FOUND'))
})
