import { expect, test } from 'vitest'
import { account } from '#modules/account/contract.ts'
import { bot } from '#modules/bot/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { connector } from '#modules/connector/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { member } from '#modules/member/contract.ts'
import { message } from '#modules/message/contract.ts'
import { server } from '#modules/server/contract.ts'
import { trigger } from '#modules/trigger/contract.ts'
import { accounts } from '../people/accounts.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, change } = await startTestBackend()
const [ann, bo, cy] = [await signUp('ann'), await signUp('bo'), await signUp('cy')]
const { id: serverId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
letIn(serverId, bo)
const { id: channelId } = await ann.call(channel, 'create', { serverId, name: 'seeds', kind: 'text' })
const placeId = `channel:${channelId}`

const code = (value: string) => expect.objectContaining({ code: value })
const make = (person: typeof ann, name: string, more = {}) =>
  person.call(bot, 'create', { name, job: 'Answer questions', placeId, ...more })
const names = async (place: string, person = ann) =>
  (await person.call(bot, 'listInPlace', { placeId: place })).items.map(({ name }) => name)

test('a bot is made once, by its maker’s right, and lives where it was put', async () => {
  const scout = await make(bo, 'Scout')
  expect(await make(bo, 'Scout')).toEqual(scout)
  await expect(make(ann, 'scout')).rejects.toEqual(code('NAME_TAKEN'))
  await expect(make(cy, 'Other')).rejects.toEqual(code('PLACE_NOT_FOUND'))
  const [own, again] = [await make(cy, 'Own', { placeId: undefined }), await make(cy, 'Own', { placeId: undefined })]
  expect(again).toEqual(own)
  const chats = await cy.call(directChat, 'mine', {})
  expect(chats.items).toMatchObject([{ placeId: own.placeId, members: [{ id: cy.id }, { id: own.id }] }])
  const { placeId: ours } = await ann.call(directChat, 'open', { members: [{ id: bo.id, kind: 'person' }] })
  await make(ann, 'Ours', { placeId: ours })
  expect(await names(ours, bo)).toEqual(['Ours'])
  expect((await ann.call(directChat, 'mine', {})).items).toMatchObject([{ members: [{ id: ann.id }, { id: bo.id }] }])
  await expect(ann.call(bot, 'pause', { id: scout.id, paused: true })).rejects.toEqual(code('NOT_FOUND'))
  expect(await bo.call(bot, 'pause', { id: scout.id, paused: true })).toMatchObject({ paused: true })
  expect([await names(placeId), await names(`server:${serverId}`)]).toEqual([['Scout'], ['Scout']])
  await expect(names(placeId, cy)).rejects.toEqual(code('FORBIDDEN'))
  const { items } = await ann.call(member, 'list', { serverId })
  expect(items.at(-1)).toMatchObject({ memberId: scout.id, kind: 'bot', name: 'Scout' })

  const { id: other } = await ann.call(server, 'create', { name: 'Other', clientKey: 'other' })
  letIn(other, bo)
  const [general] = (await bo.call(channel, 'list', { serverId: other })).items
  const there = { id: scout.id, placeId: `channel:${general?.id}` }
  expect(await bo.call(bot, 'join', there)).toMatchObject({ alsoIn: [there.placeId] })
  expect(await names(there.placeId)).toEqual(['Scout'])
  await bo.call(bot, 'leave', there)
  expect((await ann.call(member, 'list', { serverId: other })).items).toHaveLength(2)
  await expect(bo.call(bot, 'leave', { ...there, placeId })).rejects.toEqual(code('HOME_PLACE'))

  await bo.call(bot, 'remove', { id: scout.id })
  expect((await ann.call(member, 'list', { serverId })).items.map(({ name }) => name)).toEqual(['ann', 'bo'])
})

test('a template makes others a bot of their own, and invites each address once', async () => {
  const { id } = await make(ann, 'Digest', { personality: 'Short' })
  const { code: link } = await ann.call(bot, 'shareTemplate', {
    id,
    connectors: [{ name: 'notes', url: 'https://mcp.notes.example' }],
    routines: [{ text: 'Sum up the day', time: '17:30', timeZone: 'Europe/Paris' }],
  })
  const install = (more = {}) => bo.call(bot, 'installTemplate', { code: link, placeId, ...more })
  await expect(install()).rejects.toEqual(code('NAME_TAKEN'))
  expect(await install({ name: 'Own' })).toMatchObject({ makerId: bo.id, personality: 'Short' })
  const { placeId: home } = await cy.call(bot, 'installTemplate', { code: link })
  expect(home).toMatch(/^dm:/)
  expect(await cy.call(connector, 'listForPlace', { placeId: home })).toMatchObject([{ status: 'needsSignIn' }])
  expect(await cy.call(trigger, 'listForPlace', { placeId: home })).toMatchObject([
    { what: 'Sum up the day', state: 'on' },
  ])
  const wide = `server:${serverId}`
  await install({ name: 'Everywhere', placeId: wide })
  const added = [
    ann.call(connector, 'listForPlace', { placeId: wide }),
    ann.call(trigger, 'listForPlace', { placeId: wide }),
  ]
  expect(await Promise.all(added)).toEqual([[], []])
  await expect(install({ code: 'none' })).rejects.toMatchObject({ message: 'This bot link doesn’t work' })

  const invite = (from: number, count = 5) => {
    const emails = Array.from({ length: count }, (_, index) => `p${from + index}@example.com`)
    return ann.call(bot, 'reserveInvites', { code: link, emails })
  }
  await expect(invite(0)).rejects.toEqual(code('NEEDS_VERIFIED_EMAIL'))
  change(({ store, now }) => {
    const account = accounts(store).get(ann.id)
    if (account) accounts(store).put(ann.id, { ...account, emailVerifiedAt: now })
  })
  for (const from of [0, 5, 10, 15]) await invite(from)
  expect(await invite(0)).toMatchObject({ emails: [], skipped: 5 })
  await expect(invite(20, 1)).rejects.toEqual(code('DAILY_LIMIT'))
})

test('a bot that was put out of its own channel can be put back there, until it is banned', async () => {
  const { id } = await make(ann, 'Digger')
  const membership = { serverId, memberId: id }
  await ann.call(member, 'remove', membership)
  expect(await names(placeId)).not.toContain('Digger')
  await ann.call(bot, 'join', { id, placeId })
  expect(await names(placeId)).toContain('Digger')
  await ann.call(member, 'ban', membership)
  await expect(ann.call(bot, 'join', { id, placeId })).rejects.toEqual(code('FORBIDDEN'))
  await expect(ann.call(member, 'add', { ...membership, kind: 'bot' })).rejects.toEqual(code('FORBIDDEN'))
})

test('a chat of two with a bot keeps its name when the bot is dismissed, and tells of it', async () => {
  const { id } = await make(bo, 'Pip')
  const chat = await ann.call(directChat, 'open', { members: [{ id, kind: 'bot' }] })
  await bo.call(bot, 'remove', { id })
  expect((await ann.call(directChat, 'get', { id: chat.id })).members).toEqual(chat.members)
  const { items } = await ann.call(message, 'list', { placeId: chat.placeId })
  expect(items).toMatchObject([{ message: { kind: 'dismissed', text: 'Pip' } }])
})

test('whoever may not speak in a place brings no bot there, and has no last word about one', async () => {
  const { placeId: ours } = await ann.call(directChat, 'open', { members: [{ id: bo.id, kind: 'person' }] })
  const { id } = await make(bo, 'Own', { placeId: undefined })
  const known = await make(bo, 'Known', { placeId: ours })
  await ann.call(account, 'block', { id: ann.id, blockedId: bo.id })
  await ann.call(member, 'timeout', { serverId, memberId: bo.id, minutes: 10 })
  for (const there of [ours, placeId]) {
    await expect(make(bo, 'Call-me-back', { placeId: there })).rejects.toEqual(code('FORBIDDEN'))
    await expect(bo.call(bot, 'join', { id, placeId: there })).rejects.toEqual(code('FORBIDDEN'))
  }
  await bo.call(bot, 'remove', { id: known.id })
  const { items } = await ann.call(message, 'list', { placeId: ours })
  expect(JSON.stringify(items)).not.toContain('dismissed')
  await ann.call(member, 'timeout', { serverId, memberId: bo.id, minutes: 0 })
})

test('sent out of a thread, a bot leaves the thread’s channel', async () => {
  const { id } = await make(bo, 'Raker')
  const { id: otherId } = await ann.call(channel, 'create', { serverId, name: 'weeds', kind: 'text' })
  await bo.call(bot, 'join', { id, placeId: `channel:${otherId}` })
  const leaveThreadOf = async (parentId: string) => {
    const { id: messageId } = await ann.call(message, 'send', { placeId: `channel:${parentId}`, text: 'Hello' })
    const thread = await ann.call(channel, 'createThread', { serverId, parentId, messageId, name: 'Hello' })
    return bo.call(bot, 'leave', { id, placeId: `channel:${thread.id}` })
  }
  expect(await leaveThreadOf(otherId)).toMatchObject({ alsoIn: [] })
  await expect(leaveThreadOf(channelId)).rejects.toEqual(code('HOME_PLACE'))
})
