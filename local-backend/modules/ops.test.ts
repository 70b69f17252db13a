import { expect, test } from 'vitest'
import { account } from '#modules/account/contract.ts'
import { bot } from '#modules/bot/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { member } from '#modules/member/contract.ts'
import { message } from '#modules/message/contract.ts'
import { moderation } from '#modules/moderation/contract.ts'
import { ops } from '#modules/ops/contract.ts'
import { server } from '#modules/server/contract.ts'
import { operators } from '../people/accounts.ts'
import { servers } from '../places/places.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, change } = await startTestBackend()
const [ann, bo, cy] = [await signUp('ann'), await signUp('bo'), await signUp('cy')]
const { id: serverId } = await bo.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
change(({ store }) => operators(store).put(ann.id, true))

const code = (value: string) => expect.objectContaining({ code: value })
const support = (
  action: 'banUser' | 'restoreUser' | 'grantCredits' | 'transferServerOwner',
  targetId: string,
  more = {},
) => ann.call(ops, 'supportAction', { action, targetId, reason: 'As asked', ...more })

test('only operators see the console, and each of their changes is noted', async () => {
  await expect(bo.call(ops, 'overview')).rejects.toEqual(code('FORBIDDEN'))
  await expect(ann.call(ops, 'setFlag', { key: 'health', value: 'all' })).rejects.toEqual(code('INVALID_VALUE'))
  await ann.call(ops, 'setFlag', { key: 'health', value: 50 })
  const { items } = await ann.call(ops, 'listAudit', { category: 'flag' })
  expect(items).toMatchObject([{ actorId: ann.id, targetKey: 'health', fromValue: '25', toValue: '50' }])
  expect(await ann.call(ops, 'overview')).toMatchObject({ auditCount: 1, attention: [] })
  await ann.call(ops, 'setFlag', { key: 'health', value: 60 })
  expect(await ann.call(ops, 'listAudit', { until: items[0]?.at, limit: 1 })).toEqual({ items })
})

test('an error is counted on until somebody resolves it', async () => {
  const error = { externalId: 'e', title: 'T', culprit: 'c', surface: 'web', release: '1', frame: 'f' } as const
  await ann.call(ops, 'recordError', { ...error, isNew: true })
  const { id } = await ann.call(ops, 'recordError', { ...error, events: 3 })
  const { items, hourlyTotals } = await ann.call(ops, 'listErrors', { surface: 'web' })
  expect(items).toMatchObject([{ id, events: 4, status: 'open' }])
  expect(hourlyTotals.at(-1)).toBe(3)
  expect(await ann.call(ops, 'resolveError', { id, resolved: true })).toMatchObject({ resolvedBy: ann.id })
})

test('support bans, grants and hands servers over by the rules of those who keep them', async () => {
  await support('grantCredits', bo.id, { amountUsd: 25 })
  await expect(support('grantCredits', bo.id)).rejects.toEqual(code('INVALID_ACTION'))
  await expect(support('banUser', 'nobody')).rejects.toEqual(code('NOT_FOUND'))
  await expect(support('transferServerOwner', serverId, { nextOwnerId: cy.id })).rejects.toEqual(code('INVALID_ACTION'))
  letIn(serverId, cy)
  await support('transferServerOwner', serverId, { nextOwnerId: cy.id })
  expect(await cy.call(server, 'get', { id: serverId })).toMatchObject({ ownerId: cy.id })
  const { items } = await cy.call(server, 'auditLog', { id: serverId })
  expect(items).toMatchObject([{ kind: 'ownership', by: ann.id, targetName: 'cy' }])
  expect((await ann.call(ops, 'listUsers', { query: 'BO' })).items).toMatchObject([{ creditsUsd: 25, sessions: 1 }])
  const [general] = (await cy.call(channel, 'list', { serverId })).items
  const channelId = general?.id ?? ''
  const said = await bo.call(message, 'send', { placeId: `channel:${channelId}`, text: 'Buy now' })
  const snapshot = { text: '', authorId: bo.id, authorName: 'bo', at: said.at, files: [] }
  const spam = { serverId, reason: 'spam', toOperator: true } as const
  const about = { ...spam, channelId, messageId: said.id, targetUser: bo.id, snapshot }
  await cy.call(moderation, 'reportMessage', about)
  const { id: targetUser } = await bo.call(bot, 'create', { name: 'Digger', job: 'Dig', placeId: `server:${serverId}` })
  await cy.call(moderation, 'reportPerson', { ...spam, targetUser })
  const attention = async () => (await ann.call(ops, 'overview')).attention.filter(({ targetId }) => targetId === bo.id)
  expect(await attention()).toMatchObject([
    { title: 'bo was reported', detail: 'spam: Buy now' },
    { title: 'Digger was reported', detail: 'spam' },
  ])
  await support('banUser', bo.id)
  await cy.call(moderation, 'reportPerson', { ...spam, targetUser: bo.id })
  expect(await attention()).toEqual([])
  // Whoever had the account's session doesn't come back with it.
  await support('restoreUser', bo.id)
  await expect(bo.call(server, 'mine', {})).rejects.toEqual(code('UNAUTHENTICATED'))
})

test('a server with paused joins takes nobody in, and has a voice cap of its own', async () => {
  await cy.call(server, 'setVisibility', { id: serverId, visibility: 'public' })
  // Its admins may open it, and the operator closes it again.
  for (const hours of [0, 1] as const) {
    await ann.call(ops, 'setServerOverride', { serverId, joinsPaused: true, voiceCapHours: 10 })
    await expect(ann.call(member, 'join', { serverId })).rejects.toEqual(code('NOT_ALLOWED'))
    await cy.call(member, 'pauseJoins', { serverId, hours })
  }
  await ann.call(ops, 'setServerOverride', { serverId, joinsPaused: false })
  expect(await ann.call(ops, 'listServers', {})).toMatchObject({
    items: [{ voiceCapOverride: 10, joinsPaused: false }],
  })
  expect(await ann.call(ops, 'telemetry', {})).toMatchObject({ growth: { totalAccounts: 3, newAccounts: 3 } })

  // With its owner it closes, and once they are back it is as it was.
  for (const joinsPaused of [true, false]) {
    await ann.call(ops, 'setServerOverride', { serverId, joinsPaused })
    await support('banUser', cy.id)
    expect(await ann.call(ops, 'listServers', {})).toMatchObject({ items: [{ joinsPaused: true }] })
    await support('restoreUser', cy.id)
    expect(await ann.call(ops, 'listServers', {})).toMatchObject({ items: [{ joinsPaused }] })
  }
})

test('no name or address keeps the others out of the operators’ lists', async () => {
  const di = await signUp('di', `${'d'.repeat(230)}@example.com`)
  await di.call(account, 'setProfile', { id: di.id, displayName: ' ' })
  const { id } = await di.call(server, 'create', { name: 'Docks', clientKey: 'docks' })
  change(({ store }) => {
    const known = servers(store).get(id)
    if (known) servers(store).put(id, { ...known, kind: 'business', emailDomains: [`${'d'.repeat(230)}.example`] })
  })
  expect((await ann.call(ops, 'listUsers', {})).items).toContainEqual(
    expect.objectContaining({ id: di.id, name: 'di' }),
  )
  expect((await ann.call(ops, 'listTenants', {})).items).toMatchObject([{ id }])
})
