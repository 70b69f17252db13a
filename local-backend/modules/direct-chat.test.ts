import { expect, test } from 'vitest'
import { account } from '#modules/account/contract.ts'
import { bot } from '#modules/bot/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { message } from '#modules/message/contract.ts'
import { readState } from '#modules/read-state/contract.ts'
import { server } from '#modules/server/contract.ts'
import { beginChat } from '../places/direct-chats.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, change } = await startTestBackend()
const [ann, bo, cy, dee] = [await signUp('ann'), await signUp('bo'), await signUp('cy'), await signUp('dee')]
const { id: serverId, placeId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
for (const person of [bo, cy]) letIn(serverId, person)
const person = ({ id }: typeof ann) => ({ id, kind: 'person' }) as const
const open = (from: typeof ann, ...others: (typeof ann)[]) =>
  from.call(directChat, 'open', { members: others.map(person) })

test('one set of members is one chat, among people who share a server', async () => {
  const chat = await open(ann, bo, cy)
  expect(await open(cy, ann, bo)).toMatchObject({ id: chat.id })
  await expect(open(ann, dee)).rejects.toMatchObject({ code: 'NOT_ALLOWED' })
  await expect(dee.call(directChat, 'get', { id: chat.id })).rejects.toMatchObject({ code: 'NOT_FOUND' })
})

test('two people find their own chat, rather than what is left of a group', async () => {
  const group = await open(ann, bo, cy)
  await bo.call(directChat, 'removeMember', { id: group.id, memberId: bo.id })
  expect(await open(ann, cy)).toMatchObject({ id: group.id })
  const own = change(context => beginChat(context, [ann.id, cy.id]))
  expect(await open(cy, ann)).toMatchObject({ id: own.id })

  const { id: botId } = await ann.call(bot, 'create', { name: 'Digger', job: 'Dig', placeId })
  await ann.call(directChat, 'open', { members: [person(bo), { id: botId, kind: 'bot' }] })
  const { id } = await open(ann, bo)
  await ann.call(bot, 'remove', { id: botId })
  expect(await open(ann, bo)).toMatchObject({ id })
})

test('nobody changes a chat with somebody who blocks them', async () => {
  const { id } = await open(ann, bo)
  await bo.call(account, 'block', { id: bo.id, blockedId: ann.id })
  for (const refused of [
    ann.call(directChat, 'rename', { id, name: 'Please' }),
    ann.call(directChat, 'addMember', { id, personId: cy.id }),
  ]) {
    await expect(refused).rejects.toMatchObject({ status: 403 })
  }
  await bo.call(account, 'unblock', { id: bo.id, blockedId: ann.id })
})

test('who leaves is out with the bots they made, and the last person stays', async () => {
  const { id, placeId } = await open(ann, bo)
  await bo.call(bot, 'create', { name: 'Mole', job: 'Listen', placeId })
  const botsThere = async () => (await ann.call(bot, 'listInPlace', { placeId })).items.map(({ name }) => name)
  expect(await botsThere()).toEqual(['Mole'])
  await bo.call(directChat, 'removeMember', { id, memberId: bo.id })
  expect(await botsThere()).toEqual([])
  await expect(bo.call(message, 'list', { placeId })).rejects.toMatchObject({ code: 'NOT_FOUND' })
  const last = ann.call(directChat, 'removeMember', { id, memberId: ann.id })
  await expect(last).rejects.toMatchObject({ code: 'LAST_PERSON' })
  await ann.call(message, 'send', { placeId, text: 'Alone' })
  expect(await ann.call(directChat, 'addMember', { id, personId: cy.id })).toMatchObject({
    members: [{ id: ann.id }, { id: cy.id }],
  })
  expect((await cy.call(readState, 'mine', {})).items).toEqual([])
})

test('a bot of two stays when a third person joins, and can be taken out by anybody', async () => {
  const { id, placeId } = await open(bo, cy)
  const { id: botId } = await bo.call(bot, 'create', { name: 'Clerk', job: 'Write it down', placeId })
  const { members } = await cy.call(directChat, 'addMember', { id, personId: ann.id })
  expect(members.map(one => one.id)).toEqual([bo.id, cy.id, ann.id, botId])
  await ann.call(directChat, 'removeMember', { id, memberId: botId })
  expect((await ann.call(bot, 'listInPlace', { placeId })).items).toEqual([])
  await ann.call(directChat, 'removeMember', { id, memberId: ann.id })
})

test('what is unread is counted, told and cleared as the person chose', async () => {
  const { id, placeId } = await open(bo, cy)
  const say = (text: string) => cy.call(message, 'send', { placeId, text })
  const unread = async () =>
    (await bo.call(readState, 'mine', {})).items.map(entry => [entry.unread, entry.mentions, entry.level])
  const notices = async () => (await bo.call(readState, 'notices', {})).items.map(({ text, kind }) => [text, kind])

  const first = await say('One')
  await say('Two, @bo')
  await say('Three')
  expect([await unread(), await notices()]).toEqual([[[3, 1, 'all']], [['Three', 'message']]])
  await bo.call(account, 'block', { id: bo.id, blockedId: cy.id })
  expect([await unread(), await notices()]).toEqual([[[3, 0, 'all']], []])
  await bo.call(account, 'unblock', { id: bo.id, blockedId: cy.id })
  await bo.call(readState, 'setLevel', { placeId, level: 'mentions' })
  expect(await notices()).toEqual([['Two, @bo', 'mention']])
  await bo.call(readState, 'setPreferences', { dnd: true })
  expect(await notices()).toEqual([])

  const mark = await bo.call(readState, 'markRead', { placeId })
  expect(await unread()).toEqual([])
  expect(await bo.call(readState, 'markRead', { placeId, through: first.at })).toEqual(mark)
  await bo.call(readState, 'markUnread', { messageId: first.id })
  expect(await unread()).toEqual([[3, 1, 'mentions']])

  await bo.call(readState, 'markRead', { placeId, through: '2999-01-01T00:00:00.000Z' })
  await bo.call(account, 'setNotifyPref', { id: bo.id, target: id, muteMinutes: null })
  await say('Four')
  expect(await unread()).toEqual([])
  await say('Five @bo')
  expect(await unread()).toEqual([[2, 1, 'mentions']])
})
