import { expect, test } from 'vitest'
import { channel } from '#modules/channel/contract.ts'
import { message } from '#modules/message/contract.ts'
import { moderation } from '#modules/moderation/contract.ts'
import { server } from '#modules/server/contract.ts'
import { operators } from '../people/accounts.ts'
import { messagesIn } from '../places/messages.ts'
import { shownNews } from '../places/shown-news.ts'
import { mayFollow } from '../places/stream-access.ts'
import { timeAfter } from '../server/fields.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, change } = await startTestBackend()
const [ann, bo, cy, op] = [await signUp('ann'), await signUp('bo'), await signUp('cy'), await signUp('op')]
change(({ store }) => operators(store).put(op.id, true))
const { id: serverId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
letIn(serverId, bo)
letIn(serverId, cy, ['moderator'])

const code = (value: string) => expect.objectContaining({ code: value })
const spam = { serverId, reason: 'spam' as const }

test('a reported message stands as it was said, before moderators whom it isn’t about', async () => {
  const [general] = (await bo.call(channel, 'list', { serverId })).items
  const channelId = general?.id ?? ''
  const { id: messageId, at } = await bo.call(message, 'send', { placeId: `channel:${channelId}`, text: 'Buy now' })
  const snapshot = { text: 'forged', authorId: ann.id, authorName: 'ann', at, files: [] }
  const about = { ...spam, channelId, messageId, targetUser: ann.id, snapshot }
  await expect(bo.call(moderation, 'reportMessage', about)).rejects.toEqual(code('CANNOT_REPORT_SELF'))
  const invented = { ...about, messageId: 'none', targetUser: cy.id }
  await expect(ann.call(moderation, 'reportMessage', invented)).rejects.toEqual(code('FORBIDDEN'))
  const { id } = await ann.call(moderation, 'reportMessage', about)
  await ann.call(moderation, 'reportPerson', { ...spam, targetUser: cy.id })

  await expect(bo.call(moderation, 'listReports', { serverId })).rejects.toEqual(code('FORBIDDEN'))
  const { items } = await cy.call(moderation, 'listReports', { serverId })
  expect(items).toMatchObject([{ id, targetUser: bo.id, snapshot: { text: 'Buy now', authorName: 'bo' } }])
  expect((await ann.call(moderation, 'listReports', { serverId })).items).toHaveLength(2)

  // Whoever handles reports takes away what was said where they don't look.
  await ann.call(channel, 'configure', { id: channelId, private: true })
  await expect(cy.call(message, 'get', { id: messageId })).rejects.toEqual(code('NOT_FOUND'))
  expect(await cy.call(message, 'remove', { id: messageId })).toMatchObject({ removed: true })
  await expect(ann.call(message, 'get', { id: messageId })).rejects.toEqual(code('NOT_FOUND'))

  const own = (await ann.call(moderation, 'listReports', { serverId })).items[0]?.id ?? ''
  const resolve = (reportId: string) =>
    cy.call(moderation, 'resolveReport', { serverId, reportId, action: 'dismissed' })
  await expect(resolve(own)).rejects.toEqual(code('CANNOT_HANDLE_SELF'))
  expect(await resolve(id)).toMatchObject({ state: 'done', handledBy: cy.id })
  expect((await cy.call(moderation, 'listReports', { serverId })).items).toEqual([])

  // News of reports reach each moderator of theirs alone.
  const reachedBy = (userId: string) =>
    change(({ store }) => {
      const items = store.stream('/streams/entity/moderation%3Areports').items
      const mayRead = mayFollow(store, userId, 'entity', 'moderation:reports')
      return mayRead && items.filter(item => shownNews(store, userId, item)).length
    })
  expect([ann.id, cy.id, bo.id].map(reachedBy)).toEqual([3, 2, false])
})

test('what is said of a server’s owner goes to the operators, and what was long taken away nowhere', async () => {
  const { id } = await cy.call(moderation, 'reportPerson', { ...spam, targetUser: ann.id })
  expect((await op.call(moderation, 'operatorReports')).items).toMatchObject([{ id, to: 'operator' }])

  const { id: channelId } = await ann.call(channel, 'create', { serverId, name: 'seeds', kind: 'text' })
  const placeId = `channel:${channelId}` as const
  const { id: messageId, at } = await bo.call(message, 'send', { placeId, text: 'Never mind' })
  await bo.call(message, 'remove', { id: messageId })
  const snapshot = { text: '', authorId: bo.id, authorName: 'bo', at, files: [] }
  const about = { ...spam, channelId, messageId, targetUser: bo.id, snapshot }
  await cy.call(moderation, 'reportMessage', about)
  change(({ store }) => {
    const stored = messagesIn(store, placeId).get(messageId)
    if (!stored?.removed) throw new Error('It is there')
    messagesIn(store, placeId).put(messageId, {
      ...stored,
      removed: { ...stored.removed, until: timeAfter(at, -3_600_000) },
    })
  })
  await expect(cy.call(moderation, 'reportMessage', about)).rejects.toEqual(code('FORBIDDEN'))
})

test('operators handle what is meant for them once, ban accounts, and leave a log', async () => {
  const { id: reportId } = await ann.call(moderation, 'reportPerson', { ...spam, targetUser: bo.id, toOperator: true })
  await expect(ann.call(moderation, 'operatorReports')).rejects.toEqual(code('FORBIDDEN'))
  const handle = () => op.call(moderation, 'handleOperatorReport', { reportId, action: 'banned_account' })
  await handle()
  await expect(handle()).rejects.toEqual(code('ALREADY_HANDLED'))

  const ban = (userId: string) => op.call(moderation, 'banAccount', { userId, emailHashes: ['h'], reason: 'Spam' })
  await expect(ban(op.id)).rejects.toEqual(code('CANNOT_BAN_SELF'))
  await ban(bo.id)
  await expect(ban(bo.id)).rejects.toEqual(code('ALREADY_BANNED'))
  await expect(bo.call(server, 'mine')).rejects.toMatchObject({ status: 401 })
  expect(await op.call(moderation, 'checkAccountBan', { emailHash: 'h' })).toMatchObject({ banned: true })
  await expect(op.call(moderation, 'checkAccountBan')).rejects.toEqual(code('INVALID_QUERY'))

  const lift = () => op.call(moderation, 'unbanAccount', { userId: bo.id, reason: 'A mistake' })
  await lift()
  await expect(lift()).rejects.toEqual(code('NOT_BANNED'))
  const { items } = await op.call(moderation, 'operatorLog', { target: bo.id })
  expect(items.map(({ action }) => action)).toEqual(['unban_account', 'ban_account', 'report_banned_account'])
})
