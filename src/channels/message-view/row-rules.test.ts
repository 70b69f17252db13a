import { expect, test } from 'vitest'
import type { BotReply } from '#modules/message/bot-reply.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { isContinued, replyActions } from './row-rules.ts'

const MINUTE_MS = 60_000
const noon = new Date(2026, 10, 27, 12).getTime()
const row = (id: string, own: Partial<RowMessage> = {}): RowMessage => ({
  id,
  author: { name: 'Ana' },
  authorId: 'ana',
  at: noon,
  text: '',
  ...own,
})

test.each([
  [true, '4:59 later', row('b', { at: noon + 5 * MINUTE_MS - 1000 }), row('a')],
  [false, 'five minutes later', row('b', { at: noon + 5 * MINUTE_MS }), row('a')],
  [false, 'an answer', row('b', { replyTo: { id: 'a', author: 'Ana', text: '', files: 0 } }), row('a')],
  [false, 'after a join', row('b'), row('a', { joined: true })],
  [false, 'somebody else of the same name', row('b', { authorId: 'ana2' }), row('a')],
  [true, 'a worker without an id', row('b', { authorId: '' }), row('a', { authorId: '' })],
  [false, 'the first message', row('b'), undefined],
  [
    false,
    'after midnight',
    row('b', { at: new Date(2026, 10, 28, 0, 1).getTime() }),
    row('a', { at: new Date(2026, 10, 27, 23, 59).getTime() }),
  ],
])('continues: %s for %s', (expected, _, message, previous) => {
  expect(isContinued(message, previous)).toBe(expected)
})

test('only the last reply of a bot can be undone or tried again', () => {
  const reply = (own: Partial<BotReply>): BotReply => ({ status: 'done', parts: [], for: '', for_id: '', ...own })
  const bot = (id: string, authorId: string, own: Partial<BotReply>) => row(id, { authorId, reply: reply(own) })
  const { undoable, retryable } = replyActions([
    bot('1', 'scout', { undo: 'ready' }),
    bot('2', 'ada', { status: 'error' }),
    bot('3', 'scout', { status: 'error' }),
    bot('4', 'ada', { undo: 'ready', status: 'error' }),
    bot('5', 'scout', {}),
  ])
  expect([[...undoable], [...retryable]]).toEqual([['4', '1'], ['4']])
})
