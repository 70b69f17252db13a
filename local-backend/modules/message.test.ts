import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { account } from '#modules/account/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { inbox } from '#modules/inbox/contract.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { message } from '#modules/message/contract.ts'
import { moderation } from '#modules/moderation/contract.ts'
import { presence } from '#modules/presence/contract.ts'
import { readState } from '#modules/read-state/contract.ts'
import { server } from '#modules/server/contract.ts'
import { startTestBackend } from '../testing/test-backend.ts'

const { signUp, letIn, url } = await startTestBackend()
const [ann, bo, cy, dee] = [await signUp('ann'), await signUp('bo'), await signUp('cy'), await signUp('dee')]

let serverId: string
let placeId: ChatPlaceId
beforeAll(async () => {
  ;({ id: serverId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' }))
  letIn(serverId, bo)
  letIn(serverId, cy, ['moderator'])
  const { items } = await ann.call(channel, 'list', { serverId })
  placeId = `channel:${items[0]?.id}`
})
/** Only forwards: the backend never gives the same time twice. */
const later = (ms: number) => vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + ms })
afterAll(() => vi.useRealTimers())
const say = (person: typeof ann, text: string, more = {}) => person.call(message, 'send', { placeId, text, ...more })

test('a message reaches the place’s stream, and the own stream of everybody else who sees it', async () => {
  const sent = await say(ann, 'Hello @Bo, and @cyril')
  const items = async (path: string, { token }: typeof ann) =>
    (await fetch(`${url}/streams/${path}`, { headers: { authorization: `Bearer ${token}` } })).json()
  const topic = `places:${placeId}:messages`
  expect((await items(`entity/${encodeURIComponent(topic)}`, bo)).at(-1)).toEqual({
    topic,
    event: 'sent',
    payload: sent,
  })
  expect((await items(`user/${bo.id}`, bo)).at(-1)).toMatchObject({
    event: 'unread',
    payload: { userId: bo.id, placeId },
  })
  expect((await items(`user/${ann.id}`, ann)).at(-1)).not.toMatchObject({ event: 'unread' })
  expect(await items(`entity/${encodeURIComponent(topic)}`, dee)).toMatchObject({ code: 'FORBIDDEN' })

  expect((await bo.call(readState, 'mine', {})).items).toMatchObject([{ placeId, unread: 1, mentions: 1 }])
  expect((await cy.call(readState, 'mine', {})).items).toMatchObject([{ placeId, unread: 1, mentions: 0 }])
})

test('a send repeated with its key is one message until that is deleted, and the caller is its author', async () => {
  const forged = { clientKey: 'k1', authorName: 'The boss', authorKind: 'bot', kind: 'moderated' } as const
  const sent = await say(bo, 'Once', forged)
  expect(sent).toMatchObject({ author: { kind: 'person', id: bo.id }, authorName: 'bo', kind: 'text' })
  expect(await say(bo, 'Once', forged)).toEqual(sent)
  const { items } = await ann.call(message, 'list', { placeId })
  expect(items.filter(row => row.type === 'message' && row.message.text === 'Once')).toHaveLength(1)
  await bo.call(message, 'remove', { id: sent.id })
  expect(await say(bo, 'Once', forged)).not.toMatchObject({ id: sent.id })
})

test('who isn’t in a place neither reads nor writes there, and learns nothing of it', async () => {
  const { id } = await say(ann, 'Among us')
  const unseen = { code: 'NOT_FOUND', status: 404 }
  await expect(say(dee, 'Hi')).rejects.toMatchObject(unseen)
  await expect(dee.call(message, 'list', { placeId })).rejects.toMatchObject(unseen)
  await expect(dee.call(message, 'get', { id })).rejects.toMatchObject(unseen)
  await expect(dee.call(server, 'get', { id: serverId })).rejects.toMatchObject(unseen)
  await expect(dee.call(channel, 'list', { serverId })).rejects.toMatchObject(unseen)
})

test('pages lead back to the first message, and only with their own cursors', async () => {
  const chat = await ann.call(directChat, 'open', { members: [{ id: bo.id, kind: 'person' }] })
  for (const text of ['1', '2', '3', '4', '5']) await ann.call(message, 'send', { placeId: chat.placeId, text })
  const read = async (before?: string) => {
    const { items, next } = await bo.call(message, 'list', { placeId: chat.placeId, limit: 2, before })
    return { texts: items.map(row => row.type === 'message' && row.message.text), next }
  }
  const newest = await read()
  const older = await read(newest.next)
  expect([newest.texts, older.texts, await read(older.next)]).toEqual([['4', '5'], ['2', '3'], { texts: ['1'] }])
  const foreign = ann.call(message, 'list', { placeId, before: newest.next })
  await expect(foreign).rejects.toMatchObject({ code: 'INVALID_CURSOR' })
})

test('authors and moderators take a message away, and bring it back within a minute', async () => {
  const { id: other } = await say(ann, 'Mine')
  await expect(bo.call(message, 'remove', { id: other })).rejects.toMatchObject({ code: 'NOT_ALLOWED' })
  const { id } = await say(bo, 'Oops')
  expect(await cy.call(message, 'remove', { id })).toMatchObject({ removed: true })
  expect(await bo.call(message, 'remove', { id })).toEqual({ removed: true })
  await expect(bo.call(message, 'restore', { id })).rejects.toMatchObject({ code: 'NOT_ALLOWED' })
  await expect(bo.call(message, 'get', { id })).rejects.toMatchObject({ code: 'NOT_FOUND' })
  expect(await cy.call(message, 'restore', { id })).toMatchObject({ text: 'Oops' })

  await bo.call(message, 'remove', { id })
  later(61_000)
  await expect(bo.call(message, 'restore', { id })).rejects.toMatchObject({ code: 'NOT_FOUND' })
})

test('a thread counts what is said in it, and not what was taken away', async () => {
  const { id: messageId } = await say(ann, 'Who comes?')
  const parentId = placeId.replace('channel:', '')
  const { id: threadId } = await ann.call(channel, 'createThread', {
    serverId,
    parentId,
    messageId,
    name: 'Who comes?',
  })
  const count = async () => (await ann.call(channel, 'listThreads', { serverId, parentId })).items[0]?.count
  const reply = (text: string) => bo.call(message, 'send', { placeId: `channel:${threadId}`, text })
  const [{ id }] = [await reply('Me'), await reply('And my dog')]
  const counts = [await count()]
  await cy.call(message, 'remove', { id })
  counts.push(await count())
  await cy.call(message, 'restore', { id })
  expect([...counts, await count()]).toEqual([2, 1, 2])
})

test('@here names who is online when it is said, also by an edit', async () => {
  const here = { scopeId: `server:${serverId}`, session: 'window' }
  await bo.call(presence, 'heartbeat', { ...here, idle: false })
  const ids = [(await say(ann, '@here the gate is open')).id, (await say(ann, 'The gate is open')).id]
  const edit = (text: string) => Promise.all(ids.map(id => ann.call(message, 'edit', { id, text })))
  await edit('@here the gate is open')
  await bo.call(presence, 'goOffline', here)
  await edit('@here the gate is shut')
  const named = async (person: typeof ann) => {
    const { items } = await person.call(inbox, 'mine')
    return ids.map(id => items.some(item => item.thingId === id))
  }
  expect([await named(bo), await named(cy)]).toEqual([
    [true, true],
    [false, false],
  ])
})

test('single messages can be asked for together, without those that are gone', async () => {
  const [{ id: gone }, { id: kept }] = [await say(ann, 'Gone'), await say(ann, 'Kept')]
  await say(ann, 'Other')
  await ann.call(message, 'remove', { id: gone })
  const { items } = await bo.call(message, 'list', { placeId, ids: [gone, kept, 'unknown'] })
  expect(items).toMatchObject([{ message: { text: 'Kept' } }])
})

test('what is edited or taken away stands nowhere any more', async () => {
  const parentId = placeId.replace('channel:', '')
  const { id } = await bo.call(message, 'send', { placeId, text: 'The code is 5566, @cy' })
  await bo.call(channel, 'createThread', { serverId, parentId, messageId: id, name: 'The code is 5566, @cy' })
  const stream = async (path: string) =>
    (await fetch(`${url}/streams/${path}`, { headers: { authorization: `Bearer ${cy.token}` } })).json()
  /** How often somebody who comes later reads a word: in streams from their beginning, the inbox and the threads. */
  const found = async (word: string) => {
    const streams = [
      `entity/${encodeURIComponent(`places:${placeId}:messages`)}`,
      `server/${serverId}`,
      `user/${cy.id}`,
    ]
    const places = [cy.call(inbox, 'mine'), cy.call(channel, 'listThreads', { serverId, parentId })]
    const shown = await Promise.all([...streams.map(stream), ...places])
    return shown.filter(part => JSON.stringify(part).includes(word)).length
  }
  expect(await found('5566')).toBe(5)
  await bo.call(message, 'edit', { id, text: 'See you at four, @cy' })
  expect([await found('5566'), await found('at four')]).toEqual([0, 5])
  await bo.call(message, 'remove', { id })
  expect(await found('at four')).toBe(0)
  const snapshot = { text: '', authorId: bo.id, authorName: 'bo', at: new Date().toISOString(), files: [] }
  const about = { serverId, channelId: parentId, messageId: id, targetUser: bo.id, snapshot }
  expect(await cy.call(moderation, 'reportMessage', { ...about, reason: 'other' })).not.toHaveProperty('snapshot')
  await bo.call(message, 'restore', { id })
  expect(await found('at four')).toBe(5)
})

test('a message gets cards only for the addresses in it', async () => {
  const { id, embeds } = await say(ann, 'See (https://pond.test/tides), and https://pond.test/web/channels/s1/c1.')
  expect(embeds).toEqual([{ url: 'https://pond.test/tides', site: 'pond.test', title: 'pond.test/tides' }])
  const unseen = 'At ||https://pond.test/surprise||, with `curl https://pond.test/a.sh`'
  expect((await say(ann, `${unseen} https://pond.test/Mercury_(planet)`)).embeds).toMatchObject([
    { url: 'https://pond.test/Mercury_(planet)' },
  ])
  expect((await say(ann, 'At www.pond.test')).embeds).toMatchObject([{ url: 'http://www.pond.test' }])
  const named = '![Low tide](https://pond.test/low.png), the [tides] and ||the [frog]||'
  const places = '\n\n[tides]: https://pond.test/tides\n[frog]: https://pond.test/frog'
  expect((await say(ann, named + places)).embeds).toMatchObject([
    { url: 'https://pond.test/low.png' },
    { url: 'https://pond.test/tides' },
  ])
  const again = await bo.call(message, 'unfurl', { id, urls: ['https://elsewhere.test', 'https://pond.test/tides'] })
  expect(again.embeds).toEqual(embeds)
  expect(await ann.call(message, 'edit', { id, text: 'Never mind' })).toMatchObject({ embeds: [] })
})

test('reactions and votes are given and taken back', async () => {
  const poll = { answers: ['Tea', 'Coffee'], multi: false }
  const { id } = await say(ann, '', { poll })
  const react = (emoji: string) => bo.call(message, 'react', { id, emoji })
  expect((await react('👋🏽')).reactions).toEqual([{ emoji: '👋🏽', users: [bo.id] }])
  expect((await react('👋🏽')).reactions).toEqual([])
  await expect(react('hi')).rejects.toMatchObject({ code: 'NOT_AN_EMOJI' })
  const { id: emojiId } = await ann.call(server, 'createEmoji', { id: serverId, name: 'shell', key: 'k' })
  await react(':shell:')
  await ann.call(server, 'renameEmoji', { id: serverId, emojiId, name: 'conch' })
  await cy.call(message, 'react', { id, emoji: ':shell:' })
  await ann.call(server, 'removeEmoji', { id: serverId, emojiId })
  expect((await react(':shell:')).reactions).toEqual([{ emoji: ':shell:', users: [cy.id] }])

  const votes = async (answerIndex: number) =>
    (await bo.call(message, 'vote', { id, answerIndex })).poll?.answers.map(({ users }) => users.length)
  expect([await votes(0), await votes(1), await votes(1)]).toEqual([
    [1, 0],
    [0, 1],
    [0, 0],
  ])
  await expect(votes(2)).rejects.toMatchObject({ code: 'INVALID_ANSWER' })
  await ann.call(message, 'closePoll', { id })
  await expect(votes(0)).rejects.toMatchObject({ code: 'POLL_CLOSED' })
  await expect(say(ann, ' ')).rejects.toMatchObject({ code: 'EMPTY' })
})

test('slow mode and blocks hold a message back', async () => {
  const [, id = ''] = placeId.split(':')
  await ann.call(channel, 'configure', { id, slowModeSeconds: 10 })
  later(11_000)
  await say(bo, 'First')
  await expect(say(bo, 'Second')).rejects.toMatchObject({
    code: 'RATE_LIMITED',
    message: /^Slow down: send again in (9|10) seconds$/,
  })
  await say(cy, 'One')
  await say(cy, 'Two')
  later(11_000)
  await say(bo, 'Second')
  await ann.call(channel, 'configure', { id, slowModeSeconds: null })

  const { placeId: chat } = await ann.call(directChat, 'open', { members: [{ id: bo.id, kind: 'person' }] })
  await bo.call(account, 'block', { id: bo.id, blockedId: ann.id })
  await expect(ann.call(message, 'send', { placeId: chat, text: 'Hi' })).rejects.toMatchObject({ code: 'NOT_FOUND' })
  await bo.call(account, 'unblock', { id: bo.id, blockedId: ann.id })
  await ann.call(message, 'send', { placeId: chat, text: 'Hi' })
})

test('who has sent their message no longer types', async () => {
  await ann.call(presence, 'type', { scopeId: placeId, name: 'Ann' })
  await say(ann, 'Done')
  expect((await bo.call(presence, 'snapshot', { scopeId: placeId })).typing).toEqual([])
})

/** How often somebody's windows were told to count again, since they asked last. */
function newsFor({ id, token }: typeof ann) {
  let next = 'now'
  return async () => {
    const headers = { authorization: `Bearer ${token}` }
    const answer = await fetch(`${url}/streams/user/${id}?offset=${next}`, { headers })
    next = answer.headers.get('stream-next-offset') ?? ''
    const items: { event: string }[] = await answer.json()
    return items.filter(({ event }) => event === 'unread').length
  }
}

test('who is away is told once that a place has news, and again after they asked', async () => {
  const news = newsFor(cy)
  await news()
  for (const texts of [['One', 'Two', 'Three'], ['Four']]) {
    for (const text of texts) await say(ann, text)
    expect(await news()).toBe(1)
  }
})

test('a thread is news for who wrote what it is about, and for no bystander', async () => {
  const { id: messageId } = await say(ann, 'Who has the key?')
  const about = { serverId, parentId: placeId.replace('channel:', ''), messageId, name: 'The key' }
  const { id } = await bo.call(channel, 'createThread', about)
  await bo.call(message, 'send', { placeId: `channel:${id}`, text: 'I do' })
  const news = async ({ call }: typeof ann) => (await call(readState, 'notices', {})).items.map(({ text }) => text)
  expect(await news(ann)).toContain('I do')
  expect(await news(cy)).not.toContain('I do')
})

test('who hasn’t read a message is told when it changes, goes and comes back', async () => {
  const { id } = await say(ann, 'The code is 1234')
  await bo.call(readState, 'markRead', { placeId })
  const [newsForBo, newsForCy] = [newsFor(bo), newsFor(cy)]
  await Promise.all([newsForBo(), newsForCy()])
  const changes = [
    () => ann.call(message, 'edit', { id, text: 'Never mind' }),
    () => ann.call(message, 'remove', { id }),
    () => ann.call(message, 'restore', { id }),
  ]
  for (const change of changes) {
    await change()
    expect([await newsForBo(), await newsForCy()]).toEqual([0, 1])
  }
})

test('a chip and the word behind it name whoever is called like that, too', async () => {
  await bo.call(account, 'setProfile', { id: bo.id, displayName: 'Ann Lee' })
  const { id } = await say(cy, `[@ann](person:${ann.id}) Lee, is the gate shut?`)
  for (const person of [ann, bo])
    expect((await person.call(inbox, 'mine', { limit: 1 })).items).toMatchObject([{ thingId: id }])
})
