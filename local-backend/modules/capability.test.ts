import { expect, test } from 'vitest'
import { bot } from '#modules/bot/contract.ts'
import { capability } from '#modules/capability/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, url } = await startTestBackend()
const [ann, bo, cy, di] = [await signUp('ann'), await signUp('bo'), await signUp('cy'), await signUp('di')]
const { id: serverId, placeId: scopeId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
letIn(serverId, bo)
letIn(serverId, cy, ['moderator'])

const code = (value: string) => expect.objectContaining({ code: value })
const grant = (person: typeof ann, relation: string, subject: string, more = {}) =>
  person.call(capability, 'grant', { scopeId, object: scopeId, relation, subject, ...more })
const held = async (person: typeof ann, relations = ['can_ban', 'can_manage_emoji', 'can_invite']) =>
  (await ann.call(capability, 'checkMany', { scopeId, actorId: person.id, object: scopeId, relations })).allowed

test('rights are given one by one, by those who hold them, to those below', async () => {
  expect([await held(bo), await held(cy)]).toEqual([['can_invite'], ['can_ban', 'can_invite']])
  await grant(ann, 'can_manage_emoji', `user:${bo.id}`)
  expect(await held(bo)).toEqual(['can_manage_emoji', 'can_invite'])

  await grant(ann, 'can_manage_roles', `user:${cy.id}`)
  await grant(cy, 'can_ban', `user:${bo.id}`)
  const refused = (relation: string, subject: string, person = cy) => expect(grant(person, relation, subject)).rejects
  await refused('can_manage_emoji', `user:${bo.id}`).toEqual(code('FORBIDDEN'))
  await refused('can_ban', `${scopeId}#moderator`).toEqual(code('FORBIDDEN'))
  await refused('can_ban', `user:${cy.id}`).toEqual(code('FORBIDDEN'))
  await refused('can_fly', `user:${bo.id}`).toEqual(code('UNKNOWN_RELATION'))
  await refused('can_ban', 'server:other#member', ann).toEqual(code('INVALID_SUBJECT'))

  const wanted = { scopeId, object: scopeId, relation: 'can_ban' }
  expect(await ann.call(capability, 'revoke', wanted)).toMatchObject({ removed: 2 })
  expect(await held(cy)).toEqual(['can_invite'])
  await ann.call(capability, 'revoke', { ...wanted, relation: 'can_manage_emoji' })
  await grant(ann, 'can_manage_server', `user:${bo.id}`) // a server's emoji are among its settings
  expect(await held(bo)).toEqual(['can_manage_emoji', 'can_invite'])
  const all = { scopeId, subject: `user:${bo.id}` }
  expect(await ann.call(capability, 'revokeBatch', all)).toMatchObject({ removed: 1 })
  expect(await held(bo)).toEqual(['can_invite'])
})

test('whom the server lets ask its bots is named among those who can ask one', async () => {
  const { id } = await ann.call(bot, 'create', { name: 'Digger', job: 'Dig', placeId: scopeId })
  const asking = { scopeId, object: `user:${id}`, relation: 'can_ask' }
  const askers = async () => (await ann.call(capability, 'list', asking)).map(({ subject }) => subject)
  expect(await askers()).toEqual([`user:${bo.id}`, `user:${cy.id}`])
  expect(await ann.call(capability, 'revoke', asking)).toMatchObject({ removed: 0 })
})

test('nobody learns or changes anything about a server that they aren’t in', async () => {
  await expect(di.call(capability, 'list', { scopeId })).rejects.toEqual(code('FORBIDDEN'))
  const { placeId: own } = await di.call(server, 'create', { name: 'Own', clientKey: 'own' })
  const about = { scopeId: own, actorId: ann.id, object: scopeId, relation: 'can_ban' }
  expect(await di.call(capability, 'check', about)).toMatchObject({ allowed: false })
  const { id } = await di.call(bot, 'create', { name: 'Mole', job: 'Dig', placeId: own })
  const refused = expect(grant(di, 'can_ask', `user:${di.id}`, { object: `user:${id}` })).rejects
  await refused.toEqual(code('FORBIDDEN'))
})

test('a private channel opens for its viewers', async () => {
  const { id } = await ann.call(channel, 'create', { serverId, name: 'plans', kind: 'text', private: true })
  const seen = () => bo.call(channel, 'get', { id })
  await expect(seen()).rejects.toEqual(code('NOT_FOUND'))
  const relation = 'can_view_channel'
  const view = { scopeId, object: `channel:${id}`, relation, subject: `user:${bo.id}` }
  const own = async () =>
    (await fetch(`${url}/streams/user/${bo.id}`, { headers: { authorization: `Bearer ${bo.token}` } })).json()
  await expect(grant(cy, relation, view.subject, { object: view.object })).rejects.toEqual(code('FORBIDDEN'))
  await ann.call(capability, 'grant', view)
  expect(await seen()).toMatchObject({ name: 'plans' })
  const unread = { event: 'unread', payload: expect.objectContaining({ placeId: `channel:${id}` }) }
  expect(await own()).toContainEqual(expect.objectContaining(unread))

  await ann.call(capability, 'revoke', view)
  const scope = `/streams/entity/${encodeURIComponent(`places:channel:${id}:messages`)}`
  expect(await own()).toContainEqual({ kind: 'scope_revoked', scope, reason: 'Access revoked' })
})

test('a limit on credits is kept with its grant, and a preset changes what all may do', async () => {
  const limit = async () => ann.call(capability, 'spendLimit', { scopeId, actorId: bo.id, object: scopeId })
  expect(await limit()).toEqual({ allowed: false, unlimited: false })
  const spend = 'can_spend_server_credits'
  for (const monthlyLimitMicros of [1, 2]) await grant(ann, spend, `user:${bo.id}`, { context: { monthlyLimitMicros } })
  expect(await limit()).toEqual({ allowed: true, unlimited: false, monthlyLimitMicros: 2 })
  await grant(ann, spend, `user:${bo.id}`, { context: null })
  expect(await limit()).toEqual({ allowed: true, unlimited: true })

  const apply = { scopeId, object: scopeId, preset: 'public', previousPreset: 'standard' } as const
  await expect(cy.call(capability, 'applyPreset', apply)).rejects.toEqual(code('FORBIDDEN'))
  expect(await ann.call(capability, 'applyPreset', apply)).toMatchObject({ revoked: 5 })
  expect(await held(bo, ['can_invite', 'can_ask_bots'])).toEqual(['can_ask_bots'])
})
