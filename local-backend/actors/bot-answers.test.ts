import { expect, test, vi } from 'vitest'
import { ask } from '#modules/ask/contract.ts'
import { botChat } from '#modules/bot-chat/contract.ts'
import { bot } from '#modules/bot/contract.ts'
import { capability } from '#modules/capability/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { inbox } from '#modules/inbox/contract.ts'
import { member } from '#modules/member/contract.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { BotReply } from '#modules/message/bot-reply.ts'
import { message } from '#modules/message/contract.ts'
import { readState } from '#modules/read-state/contract.ts'
import { screen } from '#modules/screen/contract.ts'
import { server } from '#modules/server/contract.ts'
import { trigger } from '#modules/trigger/contract.ts'
import { eraseAccount } from '../modules/erase-account.ts'
import { screenCalls } from '../places/walks.ts'
import { startTestBackend } from '../testing/test-backend.ts'
import { add, tell } from './bot-speech.ts'

const { signUp, letIn, change, url } = await startTestBackend()
const ann = await signUp('ann')
const { id: serverId } = await ann.call(server, 'create', { name: 'Garden club', clientKey: 'k' })
const { id: channelId } = await ann.call(channel, 'create', { serverId, name: 'seeds', kind: 'text' })
const placeId: ChatPlaceId = `channel:${channelId}`
const scout = await ann.call(bot, 'create', { name: 'Scout', job: 'Answer', placeId })

const send = (text: string, more = {}) => ann.call(message, 'send', { placeId, text, ...more })
const saidIn = async (place: ChatPlaceId = placeId) =>
  (await ann.call(message, 'list', { placeId: place })).items.flatMap(row =>
    row.type === 'message' ? row.message.text : [],
  )
/** What the last message tells of a bot's work. */
const replyIn = async (place: ChatPlaceId = placeId) => {
  const row = (await ann.call(message, 'list', { placeId: place })).items.at(-1)
  return row?.type === 'message' ? BotReply.safeParse(row.message.data).data : undefined
}
const eventually = (check: () => Promise<void>) => vi.waitFor(check, { interval: 10, timeout: 5000 })
const eventuallySaid = (text: string, place: ChatPlaceId = placeId) =>
  eventually(async () => expect((await saidIn(place)).at(-1)).toContain(text))

test('a bot that is named writes its answer bit by bit in one message, and nobody else makes it speak', async () => {
  await send('Nothing for bots')
  const { id } = await send('@Scout hello')
  await eventuallySaid('the other bots here first')
  const topic = `places:${placeId}:messages`
  const items = change(({ store }) => store.stream(`/streams/entity/${encodeURIComponent(topic)}`).items) as any[]
  const told = items.filter(({ payload }) => payload.replyTo === id)
  expect(told.map(({ event }) => event)).toEqual(['sent', ...Array(told.length - 1).fill('edited')])
  expect(told.length).toBeGreaterThan(5)
  expect((await saidIn()).slice(1)).toHaveLength(3)
  expect(await ann.call(bot, 'listDecisions', { placeId })).toMatchObject([
    { bots: [{ outcome: 'say' }] },
    { bots: [{ outcome: 'quiet' }] },
  ])
})

test('a bot that was timed out says nothing until that is lifted', async () => {
  const timeOut = (minutes: number) => ann.call(member, 'timeout', { serverId, memberId: scout.id, minutes })
  await timeOut(60)
  const { id: unheard } = await send('@Scout hello')
  await timeOut(0)
  const { id: heard } = await send('@Scout hello again')
  const decided = (await ann.call(bot, 'listDecisions', { placeId })).map(({ messageId }) => messageId)
  expect(decided).toContain(heard)
  expect(decided).not.toContain(unheard)
  await eventually(async () => expect((await replyIn())?.status).toBe('done'))
})

test('a bot’s answer is told once it is there, also when others spoke meanwhile', async () => {
  const dora = await signUp('dora')
  letIn(serverId, dora)
  const speech = { botId: scout.id, placeId, messageId: 'm-late', replyTo: 'm-0', personId: dora.id }
  const headers = { authorization: `Bearer ${dora.token}` }
  let offset = '-1'
  const news = async () => {
    const answer = await fetch(`${url}/streams/user/${dora.id}?offset=${offset}`, { headers })
    offset = answer.headers.get('stream-next-offset') ?? ''
    const items: { event: string }[] = await answer.json()
    const { items: notices } = await dora.call(readState, 'notices', {})
    return [items.some(({ event }) => event === 'unread'), notices.map(({ text }) => text)]
  }
  change(context => add(context, speech, { type: 'text', text: 'They grow' }))
  await send('Nobody knows')
  expect(await news()).toEqual([true, ['Nobody knows']])
  change(context => tell(context, speech, () => ({ status: 'done' })))
  expect(await news()).toEqual([true, ['They grow']])
})

test('a bot waits for approval, which the person finds in its reply and on their list', async () => {
  await send('[@Scout](bot:b-1) deploy it')
  const place = { placeId: channelId, closed: true }
  const asks = [{ request: '@Scout deploy it' }]
  await eventually(async () => expect(await ann.call(ask, 'listForPlace', place)).toMatchObject(asks))
  expect((await ann.call(inbox, 'mine')).items).toMatchObject([{ kind: 'ask' }])
  const [waiting] = await ann.call(ask, 'listForPlace', place)
  const answered = await ann.call(ask, 'answer', { id: waiting?.id ?? '', values: ['yes'] })
  expect(await ann.call(ask, 'answer', { id: answered.id, value: 'no' })).toEqual(answered)
  await eventuallySaid('nothing left this machine')
  await eventually(async () => expect((await replyIn())?.status).toBe('done'))
  const parts = (await replyIn())?.parts
  expect(parts?.find(({ type }) => type === 'approval')).toMatchObject({
    key: waiting?.id,
    status: 'approved',
    by: 'ann',
  })
  expect((await ann.call(inbox, 'mine')).items).toEqual([])
})

test('what a bot was doing when its server was put away isn’t at work for good', async () => {
  const speech = { botId: scout.id, placeId, messageId: 'm-cut', replyTo: 'm-0', personId: ann.id }
  const goesOn = () => change(context => add(context, speech, { type: 'step', tool: 'web.fetch', status: 'running' }))
  expect(goesOn()).toBe(true)
  await ann.call(server, 'archive', { id: serverId, archived: true })
  expect(goesOn()).toBe(false)
  await ann.call(server, 'archive', { id: serverId, archived: false })
  expect(await replyIn()).toMatchObject({ status: 'done', parts: [{ status: 'stopped' }] })
})

test('a private channel’s bot is for those who see it, and comes and goes with its maker', async () => {
  const [bo, cy] = [await signUp('bo'), await signUp('cy')]
  for (const person of [bo, cy]) letIn(serverId, person)
  const { id } = await ann.call(channel, 'create', { serverId, name: 'hiring', kind: 'text', private: true })
  const [hiring, scopeId] = [`channel:${id}`, `server:${serverId}`] as const
  const seeing = { scopeId, object: hiring, relation: 'can_view_channel', subject: `user:${bo.id}` }
  await ann.call(capability, 'grant', seeing)
  const mole = await bo.call(bot, 'create', { name: 'Mole', job: 'Keep the list', placeId: hiring })
  const botsFor = async (person: typeof ann, place: string) =>
    (await person.call(bot, 'listInPlace', { placeId: place })).items.map(({ name }) => name)
  expect([await botsFor(bo, scopeId), await botsFor(cy, scopeId)]).toEqual([['Mole', 'Scout'], ['Scout']])
  const chat = { members: [{ id: mole.id, kind: 'bot' as const }] }
  await expect(cy.call(directChat, 'open', chat)).rejects.toMatchObject({ code: 'NOT_ALLOWED' })

  const { id: messageId } = await ann.call(message, 'send', { placeId: hiring, text: '@Mole deploy it' })
  const stepsIn = async () => ann.call(ask, 'listForPlace', { placeId: id })
  await eventually(async () => expect(await stepsIn()).toHaveLength(1))
  await ann.call(channel, 'configure', { id, private: false })
  const answer = { id: (await stepsIn())[0]?.id ?? '', value: 'yes' }
  await expect(cy.call(ask, 'answer', answer)).rejects.toMatchObject({ code: 'FORBIDDEN' })
  await ann.call(channel, 'configure', { id, private: true })
  await bo.call(bot, 'pause', { id: mole.id, paused: true })
  await expect(bo.call(ask, 'answer', answer)).rejects.toThrow('Mole isn’t listening here now')
  await bo.call(bot, 'pause', { id: mole.id, paused: false })
  await bo.call(ask, 'answer', answer)
  await eventuallySaid('nothing left this machine', hiring)

  await ann.call(capability, 'revoke', seeing)
  expect(await botsFor(ann, hiring)).toEqual([])
  await ann.call(capability, 'grant', seeing)
  await ann.call(bot, 'create', { name: 'Watch', job: 'See to the whole server', placeId: scopeId })
  const thread = await ann.call(channel, 'createThread', { serverId, parentId: id, messageId, name: 'Second round' })
  for (const place of [hiring, `channel:${thread.id}`]) expect(await botsFor(ann, place)).toEqual(['Watch', 'Mole'])
})

test('a bot leads a person over their own screen, until its tour is over or the person stops it', async () => {
  await send('@Scout show me around')
  const place = { placeId: channelId }
  await eventually(async () => expect(await ann.call(ask, 'listForPlace', place)).toHaveLength(1))
  const [waiting] = await ann.call(ask, 'listForPlace', place)
  await ann.call(ask, 'answer', { id: waiting?.id ?? '', value: 'yes' })
  const open = () => change(({ store }) => [...screenCalls(store).values()].find(({ state }) => state === 'waiting'))
  const answerNext = async (kind: string) => {
    await eventually(async () => expect(open()).toMatchObject({ kind }))
    const { id: callId = '', walkId: id = '' } = open() ?? {}
    await ann.call(screen, 'finish', { id, callId, ok: true, result: '{}' })
    return id
  }
  const id = await answerNext('read')
  await ann.call(screen, 'stop', { id })
  await expect(ann.call(screen, 'stop', { id })).rejects.toMatchObject({ code: 'MOVE_NOT_ALLOWED' })
  await ann.call(screen, 'carryOn', { id })
  for (const _ of [1, 2, 3, 4]) await answerNext('act')
  expect(await ann.call(screen, 'get', { id })).toMatchObject({ state: 'ended', steps: 5 })
})

test('a bot alone with a person answers all they say, and gets to the end when it is tried again', async () => {
  const chat = await ann.call(directChat, 'open', { members: [{ id: scout.id, kind: 'bot' }] })
  const ask = () => ann.call(message, 'send', { placeId: chat.placeId, text: 'Will this fail?' })
  await ask()
  await eventually(async () => expect((await replyIn(chat.placeId))?.status).toBe('error'))
  await ask()
  await eventuallySaid('All three are fine', chat.placeId)
})

test('bots talk among themselves until they have an answer, or a person stops them', async () => {
  await ann.call(bot, 'create', { name: 'Digest', job: 'Sum up', placeId })
  await send('@Scout discuss the tulips')
  await eventuallySaid('We talked it over')
  const chats = () => ann.call(botChat, 'listForPlace', { placeId })
  await eventually(async () => expect(await chats()).toMatchObject([{ state: 'ended', totalTurns: 3 }]))
  const id = (await chats())[0]?.id ?? ''
  await expect(ann.call(botChat, 'stop', { id })).rejects.toMatchObject({ code: 'MOVE_NOT_ALLOWED' })
  expect((await ann.call(botChat, 'say', { id, text: 'And the roses?' })).chat.state).toBe('talking')
  expect(await ann.call(botChat, 'stop', { id })).toMatchObject({ state: 'stopped', stoppedBy: ann.id })
})

test('a posted command makes a bot, and the place tells that in place of the command', async () => {
  const made = async (text: string) => {
    const { kind, text: job, data } = await send(text)
    return { kind, job, ...data }
  }
  expect(await made('/bot Reef: watch the tide')).toEqual({ kind: 'spawned', job: 'watch the tide', bot: 'Reef' })
  expect(await made('/bot remix reef count boats')).toMatchObject({ job: 'count boats', bot: 'Reef-2', from: 'Reef' })
  await expect(send('/bot Reef: something else')).rejects.toMatchObject({ code: 'NAME_TAKEN' })
  expect(await made('/bot pause Nobody')).toMatchObject({ kind: 'text' })
  const reef = (await ann.call(bot, 'list', { placeId })).items.find(({ name }) => name === 'Reef')
  await ann.call(bot, 'remove', { id: reef?.id ?? '' })
  const last = (await ann.call(message, 'list', { placeId })).items.at(-1)
  expect(last).toMatchObject({
    message: { kind: 'dismissed', author: { id: reef?.id }, data: { by: 'ann', bot: 'Reef' } },
  })
})

test.each([
  ['is dismissed', (maker: typeof ann, id: string) => maker.call(bot, 'remove', { id })],
  ['loses its maker', async (maker: typeof ann) => change(context => eraseAccount(context, maker.id, maker.id))],
])('a bot that %s goes with all that is its own', async (what, end) => {
  const maker = await signUp(what.replaceAll(' ', '-'))
  letIn(serverId, maker)
  const { id } = await maker.call(bot, 'create', { name: 'Crab', job: 'Pinch', placeId })
  const repeat = { every: 'day', time: '09:00', timeZone: 'UTC' } as const
  const routine = { placeId, kind: 'schedule', name: 'Pinch', what: 'Pinch', repeat } as const
  await maker.call(trigger, 'create', { ...routine, target: { kind: 'bot', id } })
  const group = await ann.call(directChat, 'open', {
    members: [
      { id: maker.id, kind: 'person' },
      { id: scout.id, kind: 'bot' },
    ],
  })
  await ann.call(directChat, 'addBot', { id: group.id, botId: id })

  const asks = () => ann.call(ask, 'listForPerson')
  await send('@Crab deploy it')
  await eventually(async () => expect(await asks()).toHaveLength(1))

  await end(maker, id)
  expect([await asks(), (await ann.call(inbox, 'mine')).items]).toEqual([[], []])
  expect(await ann.call(trigger, 'listForPlace', { placeId })).toEqual([])
  expect((await ann.call(directChat, 'get', { id: group.id })).members).not.toContainEqual({ id, kind: 'bot' })
  expect(JSON.stringify(await ann.call(message, 'list', { placeId }))).not.toContain('"status":"streaming"')
})

test('a reply that was taken away while it waited for a yes is over when it comes back', async () => {
  await send('@Scout deploy it')
  const waiting = async () => (await ann.call(ask, 'listForPerson'))[0]?.id ?? ''
  await eventually(async () => expect(await waiting()).not.toBe(''))
  const { items } = await ann.call(message, 'list', { placeId })
  const reply = items.flatMap(row => (row.type === 'message' ? row.message.id : [])).at(-1) ?? ''
  await ann.call(message, 'remove', { id: reply })
  await ann.call(ask, 'answer', { id: await waiting(), value: 'yes' })
  await ann.call(message, 'restore', { id: reply })
  expect((await replyIn())?.status).toBe('done')
})
