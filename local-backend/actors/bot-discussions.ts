import { botChats, endBotChat, sayInBotChat, startBotChat } from '../places/bot-chats.ts'
import { nameOf } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import { add, report, tell, writes, type Speech, type Wish } from './bot-speech.ts'
import { definePlay } from './plays.ts'

const TURN_MS = 1200
const TURNS = ['What do you know about this?', 'Only what stands here. I’d keep it simple.', 'Then that’s our answer.']

type Discussion = { readonly chatId: string; readonly speech: Speech }

const discussion = definePlay('bots discuss', ({ chatId, speech }: Discussion) => [
  ...TURNS.map((text, turn) => ({
    afterMs: TURN_MS,
    run: (change: Change) => takeTurn(change, chatId, speech, turn, text),
  })),
  { afterMs: TURN_MS, run: change => stepIs('done', change, speech) },
  ...writes(speech, 'We talked it over, and all of us would keep it simple.'),
  { afterMs: 100, run: change => conclude(change, chatId, speech) },
])

/** Lets a bot talk to the others of the place before it answers. */
export function discuss(change: Change, { speech, wish }: Wish, others: readonly string[]) {
  const { botId, placeId, replyTo, messageId, personId } = speech
  if (others.length === 0) {
    return report.begin(change, messageId, { speech, text: 'I’d like to, but there is no other bot here.' })
  }
  const origin = { kind: 'message' as const, place: placeId, messageId: replyTo, by: personId }
  const { id: chatId } = startBotChat(change, { bots: [botId, ...others], why: wish.slice(0, 2000), origin })
  add(change, speech, { type: 'step', tool: 'botChat.start', status: 'running' })
  discussion.begin(change, chatId, { chatId, speech })
}

/** A person may have stopped the chat. */
function takeTurn(change: Change, chatId: string, speech: Speech, turn: number, text: string): boolean {
  const chat = botChats.rows(change.store).get(chatId)
  if (chat?.state !== 'talking') return stepIs('stopped', change, speech, chat?.stoppedBy)
  const authorId = chat.bots[turn % chat.bots.length] ?? chat.startedBy
  sayInBotChat(change, chat, { authorId, kind: 'bot', text })
  return true
}

function conclude(change: Change, chatId: string, speech: Speech): boolean {
  const { botId, placeId, messageId } = speech
  const chat = botChats.rows(change.store).get(chatId)
  if (chat?.state !== 'talking') return stepIs('stopped', change, speech, chat?.stoppedBy)
  endBotChat(change, chat, botId, { place: placeId, messageId })
  return tell(change, speech, () => ({ status: 'done' }))
}

/** Answers whether the bot goes on. */
function stepIs(status: 'done' | 'stopped', change: Change, speech: Speech, stoppedBy = ''): boolean {
  const isHeard = tell(change, speech, ({ parts }) => ({
    parts: parts.map(part => (part.type === 'step' ? { ...part, status } : part)),
    ...(status === 'stopped' && { status: 'done', stopped: { by: nameOf(change.store, stoppedBy) } }),
  }))
  return isHeard && status === 'done'
}
