import { expect, test } from 'vitest'
import type { BotReply } from '#modules/message/bot-reply.ts'
import type { ChatNativeMessage } from './chat-message.ts'
import { botMood } from './message-author.ts'

const SECOND_MS = 1000
const pending: BotReply['parts'][number] = {
  type: 'approval',
  key: 'a1',
  what: 'Deploy',
  command: 'deploy',
  why: '',
  status: 'pending',
}

test.each([
  ['replying', { status: 'streaming', beat: 179 }],
  [undefined, { status: 'streaming', beat: 181 }],
  ['asking', { status: 'thinking', beat: 0, parts: [pending] }],
  [undefined, { status: 'done', beat: 0, parts: [pending] }],
  ['error', { status: 'error', beat: 500 }],
] as const)('%s when it is %o', (mood, { status, beat, ...own }) => {
  const data: BotReply = { parts: [], for: '', for_id: '', ...own, status, beat: Date.now() - beat * SECOND_MS }
  const message: ChatNativeMessage = {
    kind: 'bot',
    data,
    id: 'm1',
    channel_id: 'c1',
    author_id: 'b1',
    author_name: 'Scout',
    author: { kind: 'bot', id: 'b1' },
    text: '',
    created_at: 0,
    attachments: [],
    reactions: [],
    pinned: false,
    embeds: [],
  }
  expect(botMood(message)).toBe(mood)
})
