import { afterEach, expect, test, vi } from 'vitest'
import { capability } from '#modules/capability/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { inbox } from '#modules/inbox/contract.ts'
import { member } from '#modules/member/contract.ts'
import { message } from '#modules/message/contract.ts'
import { readState } from '#modules/read-state/contract.ts'
import { server } from '#modules/server/contract.ts'
import { accounts, newAccount } from '../people/accounts.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, change, url } = await startTestBackend()
const [ann, bo, cy, di] = [await signUp('ann'), await signUp('bo'), await signUp('cy'), await signUp('di')]
afterEach(() => vi.useRealTimers())

async function found(name: string) {
  const { id } = await ann.call(server, 'create', { name, clientKey: name })
  letIn(id, bo)
  return id
}
const codeOf = async (call: Promise<unknown>) =>
  call.then(
    () => 'done',
    (error: { code: string }) => error.code,
  )

test('an invite lets in as many as it says, until it ends', async () => {
  const serverId = await found('Invited')
  const { code, expiresAt } = await bo.call(member, 'makeInvite', { serverId, maxUses: 1 })
  expect(Date.parse(expiresAt ?? '') - Date.now()).toBeCloseTo(7 * 24 * 3_600_000, -5)
  const enter = (person: typeof cy) => codeOf(person.call(member, 'acceptInvite', { code }))
  // Who is in the server already uses nothing up.
  expect([await enter(bo), await enter(cy), await enter(cy), await enter(di)]).toEqual([
    'done',
    'done',
    'done',
    'INVITE_ENDED',
  ])
  expect(await codeOf(di.call(member, 'acceptInvite', { code: 'NONE' }))).toBe('NOT_FOUND')
  const endless = await ann.call(member, 'makeInvite', { serverId, hours: null })
  expect(endless).not.toHaveProperty('expiresAt')
  expect(await ann.call(member, 'invites', { serverId })).toEqual([endless])
  expect(await codeOf(bo.call(member, 'invites', { serverId }))).toBe('FORBIDDEN')
  expect(await ann.call(member, 'revokeInvite', { serverId })).toEqual({ serverId, revoked: 1 })
  expect(await codeOf(di.call(member, 'acceptInvite', { code: endless.code }))).toBe('INVITE_ENDED')
})

test('a public server asks newcomers for an email and its rules, and can close its door for a while', async () => {
  const serverId = await found('Open')
  const enter = (more = {}) => codeOf(cy.call(member, 'join', { serverId, ...more }))
  expect(await enter()).toBe('NOT_FOUND')
  await ann.call(server, 'setVisibility', { id: serverId, visibility: 'public' })
  await ann.call(server, 'setRules', { id: serverId, rules: 'Be kind.\n\nNo ads.' })
  expect(await enter()).toBe('NEEDS_VERIFIED_EMAIL')
  change(({ store, now }) => {
    const account = accounts(store).get(cy.id)
    if (account) accounts(store).put(cy.id, { ...account, emailVerifiedAt: now })
  })
  await expect(cy.call(member, 'join', { serverId })).rejects.toMatchObject({
    code: 'NEEDS_RULES',
    message: expect.stringMatching(/^.+\n\nBe kind\.\n\nNo ads\.$/),
  })
  await ann.call(member, 'pauseJoins', { serverId, hours: 1 })
  expect(await enter({ acceptRules: true })).toBe('NOT_ALLOWED')
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3_601_000 })
  expect(await enter({ acceptRules: true })).toBe('done')

  // Whoever was taken out could join without an invite too.
  const { code } = await ann.call(member, 'makeInvite', { serverId })
  await ann.call(member, 'remove', { serverId, memberId: cy.id })
  expect(await codeOf(cy.call(member, 'acceptInvite', { code, acceptRules: true }))).toBe('done')
})

test('a banned person is out, forgets the server, and stays out until the ban is lifted', async () => {
  const serverId = await found('Strict')
  const [general] = (await bo.call(channel, 'list', { serverId })).items
  const placeId = `channel:${general?.id}` as const
  const bot = change(context => {
    const made = newAccount(context, { authId: 'b', email: 'b@bots.invalid', name: 'b', kind: 'bot', madeBy: bo.id })
    accounts(context.store).put(made.id, made)
    return made
  })
  letIn(serverId, bot)

  const ban = { serverId, memberId: bo.id, reason: 'Spam' }
  expect(await codeOf(bo.call(member, 'ban', { ...ban, memberId: ann.id }))).toBe('NOT_ALLOWED')
  expect(await ann.call(member, 'ban', ban)).toMatchObject({ name: 'bo', by: ann.id, reason: 'Spam' })
  expect((await ann.call(member, 'list', { serverId })).items.map(({ memberId }) => memberId)).toEqual([ann.id])
  expect(await codeOf(bo.call(message, 'list', { placeId }))).toBe('NOT_FOUND')
  const own = await fetch(`${url}/streams/user/${bo.id}`, { headers: { authorization: `Bearer ${bo.token}` } })
  const items: unknown[] = await own.json()
  expect(items).toContainEqual(expect.objectContaining({ topic: `members:${bo.id}:servers`, event: 'removed' }))
  expect(items).toContainEqual(expect.objectContaining({ scope: `/streams/server/${serverId}` }))

  const { code } = await ann.call(member, 'makeInvite', { serverId })
  const enter = () => codeOf(bo.call(member, 'acceptInvite', { code }))
  expect(await enter()).toBe('BANNED')
  await ann.call(member, 'lift', { serverId, memberId: bo.id })
  expect(await enter()).toBe('done')
})

test('whoever comes back has what anybody else has, and a timeout that goes on', async () => {
  const serverId = await found('Back again')
  const { code } = await ann.call(member, 'makeInvite', { serverId })
  const { id } = await ann.call(channel, 'create', { serverId, name: 'secret', kind: 'text' })
  await ann.call(channel, 'configure', { id, private: true })
  const scopeId = `server:${serverId}`
  const right = { scopeId, object: `channel:${id}`, relation: 'can_view_channel', subject: `user:${bo.id}` }
  await ann.call(capability, 'grant', right)
  await ann.call(server, 'offerOwnership', { id: serverId, to: bo.id })
  await ann.call(member, 'timeout', { serverId, memberId: bo.id, minutes: 10 })
  const seen = async () => (await bo.call(channel, 'list', { serverId })).items.map(({ name }) => name)
  expect(await seen()).toContain('secret')

  await ann.call(member, 'remove', { serverId, memberId: bo.id })
  expect(await codeOf(bo.call(member, 'acceptInvite', { code }))).toBe('INVITE_ENDED')
  const { code: fresh } = await ann.call(member, 'makeInvite', { serverId })
  const back = await bo.call(member, 'acceptInvite', { code: fresh, name: 'owner' })
  expect(back).toMatchObject({ name: 'bo', timeoutUntil: expect.any(String) })
  expect(await seen()).not.toContain('secret')
  expect(await codeOf(bo.call(server, 'answerOwnership', { id: serverId, accept: true }))).toBe('TRANSFER_EXPIRED')

  // A timeout that was lifted is over, older invites work again, and what was said before is no news.
  const [general] = (await bo.call(channel, 'list', { serverId })).items
  const placeId = `channel:${general?.id}` as const
  await ann.call(member, 'timeout', { serverId, memberId: bo.id, minutes: 0 })
  await bo.call(readState, 'markRead', { placeId })
  await ann.call(message, 'send', { placeId, text: '@bo, are you there?' })
  await bo.call(member, 'leave', { serverId })
  await ann.call(message, 'send', { placeId, text: 'Is he gone?' })
  expect(await bo.call(member, 'acceptInvite', { code })).not.toHaveProperty('timeoutUntil')
  expect((await bo.call(readState, 'mine', {})).items.filter(item => item.placeId === placeId)).toEqual([])
  expect(await bo.call(inbox, 'count')).toEqual({ open: 0 })
})

test('who ranks higher acts on who ranks lower, and nobody on the owner', async () => {
  const serverId = await found('Ranks')
  for (const person of [cy, di]) letIn(serverId, person)
  const role = (by: typeof ann, person: typeof ann, name: 'admin' | 'moderator', on = true) =>
    codeOf(by.call(member, 'setRole', { serverId, memberId: person.id, role: name, on }))
  expect([await role(bo, cy, 'moderator'), await role(ann, bo, 'admin'), await role(bo, cy, 'moderator')]).toEqual([
    'NOT_ALLOWED',
    'done',
    'done',
  ])
  expect([await role(bo, di, 'admin'), await role(bo, ann, 'admin')]).toEqual(['NOT_ALLOWED', 'OWNER_STAYS'])

  const timeout = (by: typeof ann, person: typeof ann, minutes = 10) =>
    codeOf(by.call(member, 'timeout', { serverId, memberId: person.id, minutes }))
  expect([await timeout(cy, bo), await timeout(cy, di), await timeout(cy, cy)]).toEqual([
    'NOT_ALLOWED',
    'done',
    'NOT_ALLOWED',
  ])
  const shown = () => di.call(member, 'get', { serverId, memberId: di.id })
  expect(await shown()).toHaveProperty('timeoutUntil')
  await timeout(cy, di, 0)
  expect(await shown()).not.toHaveProperty('timeoutUntil')
  expect(await codeOf(ann.call(member, 'leave', { serverId }))).toBe('OWNER_STAYS')
  expect(await codeOf(di.call(member, 'leave', { serverId }))).toBe('done')
  expect(await codeOf(di.call(member, 'list', { serverId }))).toBe('NOT_FOUND')
})
