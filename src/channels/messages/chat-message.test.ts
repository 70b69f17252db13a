import { expect, test } from 'vitest'
import type { Message } from '#modules/message/data.ts'
import { sampleAccount } from '#modules/testing/sample-rows.ts'
import { timelineEntryToMessage, toChatNativeMessage } from './chat-message.ts'

const at = '2026-11-27T12:05:00.000Z'
const said = (own: Partial<Message> = {}): Message => ({
  id: 'm2',
  placeId: 'channel:c1',
  author: { kind: 'person', id: 'ana' },
  authorName: 'ana',
  kind: 'text',
  text: 'Look',
  at,
  attachments: [],
  reactions: [],
  ...own,
})
const step = { type: 'step', tool: 'exec', status: 'running' }
const accounts = new Map([['ana', sampleAccount('ana', { displayName: 'Ana B.' })]])

test('a message shows people by their names of now, and pictures as pictures', () => {
  const shown = toChatNativeMessage(
    said({
      attachments: [{ key: 'k1', name: 'shore.PNG', width: 4, height: 3 }],
      reactions: [{ emoji: '👍', users: ['ana', 'me', 'gone'] }],
      poll: {
        multi: true,
        answers: [
          { text: 'Yes', users: ['ana', 'me'] },
          { text: 'No', users: ['ana'] },
        ],
      },
    }),
    { viewerId: 'me', accounts },
  )
  expect(shown).toMatchObject({
    author_name: 'Ana B.',
    attachments: [{ name: 'shore.PNG', type: 'image/png', width: 4 }],
    reactions: [{ count: 3, mine: true, names: ['Ana B.', 'me', 'gone'] }],
    poll: { closed: false, voters: 2, answers: [{ mine: true }, { mine: false }] },
  })
})

test.each([
  [
    'an answer to a message that is there',
    said({ replyTo: 'm1' }),
    { reply_to: { text: 'First', files: 0, bot: true } },
  ],
  ['an answer to one that isn’t loaded', said({ replyTo: 'm0' }), { reply_to: { id: 'm0', gone: false } }],
  ['an answer to one that was deleted', said({ replyTo: 'deleted' }), { reply_to: { id: 'deleted', gone: true } }],
  ['a bot without words', said({ kind: 'bot', text: '' }), { data: { status: 'done', parts: [] } }],
  [
    'a bot at work, without the parts that we don’t know',
    said({
      kind: 'bot',
      data: { status: 'streaming', for: 'Ana', for_id: 'ana', parts: [{ type: 'hologram' }, step] },
    }),
    { data: { status: 'streaming', for_id: 'ana', parts: [step] } },
  ],
  [
    'a bot whose data makes no sense',
    said({ kind: 'bot', data: { status: 'asleep' } }),
    { data: { status: 'done', parts: [{ type: 'text', text: 'Look' }] } },
  ],
  [
    'a bot that was made from another',
    said({ kind: 'spawned', data: { bot: 'Reef', from: 'Scout' } }),
    { data: { by: 'Ana B.', bot: 'Reef', from: 'Scout' } },
  ],
  [
    'a notice of a pin, which leads to the pinned message',
    said({ kind: 'pinned', replyTo: 'm1' }),
    { data: { by: 'Ana B.', message_id: 'm1', at: 0 } },
  ],
  ['hidden previews', said({ embeds: [{ url: 'https://tidepool.example' }], embedsOff: true }), { embeds: [] }],
])('%s', (_, message, expected) => {
  const first = said({ id: 'm1', text: 'First', author: { kind: 'bot', id: 'b1' }, at: new Date(0).toISOString() })
  const messagesById = new Map([
    ['m1', first],
    ['deleted', null],
  ])
  expect(toChatNativeMessage(message, { accounts, messagesById })).toMatchObject(expected)
})

test('of the records among the messages only questions and messages between workers show', () => {
  const show = (kind: string) => timelineEntryToMessage({ type: 'record', kind, id: 'r1', at }, 'c1')
  expect(show('ask')).toMatchObject({ id: 'ask:r1', kind: 'record', data: { kind: 'ask', id: 'r1', project: 'c1' } })
  expect(show('backgroundMessage')).toBeDefined()
  expect(show('review')).toBeUndefined()
})
