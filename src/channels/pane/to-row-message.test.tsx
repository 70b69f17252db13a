import { expect, test } from 'vitest'
import type { Message } from '#modules/message/data.ts'
import { sampleBot } from '#modules/testing/sample-rows.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { toChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { toChatNativeMessage } from '../messages/chat-message.ts'
import { withRecordRows } from './record-rows.ts'
import { type RowSurroundings, toRowMessage } from './to-row-message.ts'

const around: RowSurroundings = {
  me: { id: 'me', name: 'mara', display: 'Mara Lind' },
  authorLook: ({ author_name }) => ({ name: author_name }),
  memberLook: (_, name) => ({ name }),
  workerLook: (_, reply) =>
    reply?.helper ? { name: 'Sonnet', bot: true, spoken: 'Sonnet, setting up a bot' } : undefined,
  bots: [toChatNativeBot(sampleBot('b1', { name: 'Scout', placeId: 'channel:c1' }))],
  moods: new Map([['b1', 'done']]),
  dm: false,
  setup: false,
  thread: false,
}
const said = (own: Partial<Message>): Message => ({
  id: 'm2',
  placeId: 'channel:c1',
  author: { kind: 'person', id: 'ana' },
  authorName: 'Ana',
  kind: 'text',
  text: '',
  at: new Date(2000).toISOString(),
  attachments: [],
  reactions: [],
  ...own,
})
const rowOf = (own: Partial<Message>, place: Partial<RowSurroundings> = {}) => {
  const mine = said({ id: 'm1', author: { kind: 'person', id: 'me' }, authorName: 'mara' })
  const message = toChatNativeMessage(said(own), { viewerId: 'me', messagesById: new Map([['m1', mine]]) })
  return toRowMessage(message, { ...around, ...place })
}

test.each([
  [true, 'Hi @mara.'],
  [true, 'Hi @Mara Lind'],
  [true, 'Hi [@M. L.](person:me)'],
  [false, 'Hi [@mara](person:other)'],
  [false, 'Hi @maras'],
])('mentions the viewer: %s for %s', (expected, text) => expect(rowOf({ text }).mentionsMe).toBe(expected))

test('an answer to the viewer speaks to them, their own words do not', () => {
  expect(rowOf({ replyTo: 'm1' })).toMatchObject({ mentionsMe: true, replyTo: { id: 'm1', author: 'mara' } })
  expect(rowOf({ replyTo: 'm0' }).replyTo).toEqual({ id: 'm0', author: '', text: '', files: 0, at: expect.any(Number) })
  const own = rowOf({ author: { kind: 'person', id: 'me' }, text: '@mara' })
  expect([own.mentionsMe, own.mine]).toEqual([false, true])
})

test('bots are known where they were made, and sleep where they were dismissed', () => {
  const bot = { author: { kind: 'bot', id: 'b9' }, text: 'Scout' } as const
  expect(rowOf({ ...bot, kind: 'spawned' }).event).toMatchObject({
    by: 'Ana',
    bot: 'Scout',
    member: { seed: 'b1', mood: 'done' },
  })
  expect(rowOf({ ...bot, kind: 'dismissed' }).event).toMatchObject({ member: { seed: 'b9', mood: 'asleep' } })
  expect(rowOf({ ...bot, kind: 'bot' }, { setup: true }).author.spoken).toBe('Sonnet, setting up a bot')
})

test('a question stands at its time, once that is loaded', () => {
  const rows: RowMessage[] = [2000, 4000].map(at => ({
    id: `m${at}`,
    author: { name: 'Ana' },
    authorId: 'ana',
    at,
    text: '',
  }))
  const asks = [1000, 3000, 5000].map(at => ({ kind: 'ask' as const, id: String(at), at }))
  const shown = (done: boolean, latest: boolean) =>
    withRecordRows(rows, asks, 'c1', around.memberLook, { done, latest }).map(({ id }) => id)
  expect(shown(false, false)).toEqual(['m2000', 'ask:3000', 'm4000'])
  expect(shown(true, true)).toEqual(['ask:1000', 'm2000', 'ask:3000', 'm4000', 'ask:5000'])
  const approval = { type: 'approval', key: '3000', what: 'deploy', status: 'pending' } as const
  const reply = { status: 'streaming', parts: [approval], for: 'Ana', for_id: 'ana' } as const
  const within = withRecordRows(
    rows.slice(0, 1).map(row => ({ ...row, reply })),
    asks,
    'c1',
    around.memberLook,
    { done: true, latest: true },
  )
  expect(within.map(({ id }) => id)).toEqual(['ask:1000', 'm2000', 'ask:5000'])
})
