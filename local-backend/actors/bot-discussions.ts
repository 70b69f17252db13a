import { botChats, endBotChat, sayInBotChat, startBotChat } from '../places/bot-chats.ts'
import type { Change } from '../server/change.ts'
import { report, writes, type Speech, type Wish } from './bot-speech.ts'
import { definePlay } from './plays.ts'

const TURN_MS = 1200
const TURNS = ['What do you know about this?', 'Only what stands here. I’d keep it simple.', 'Then that’s our answer.']

type Discussion = { readonly chatId: string; readonly speech: Speech }

const discussion = definePlay('bots discuss', ({ chatId, speech }: Discussion) => [
  ...TURNS.map((text, turn) => ({ afterMs: TURN_MS, run: (change: Change) => takeTurn(change, chatId, turn, text) })),
  ...writes(speech, 'We talked it over, and all of us would keep it simple.'),
  { afterMs: 100, run: change => conclude(change, chatId, speech) },
])

/** Lets a bot talk to the others of the place before it answers. */
export function discuss(change: Change, { speech, wish, personId }: Wish, others: readonly string[]) {
  const { botId, placeId, replyTo, messageId } = speech
  if (others.length === 0) {
    return report.begin(change, messageId, { speech, text: 'I’d like to, but there is no other bot here.' })
  }
  const origin = { kind: 'message' as const, place: placeId, messageId: replyTo, by: personId }
  const { id: chatId } = startBotChat(change, { bots: [botId, ...others], why: wish.slice(0, 2000), origin })
  discussion.begin(change, chatId, { chatId, speech })
}

/** A person may have stopped the chat. */
function takeTurn(change: Change, chatId: string, turn: number, text: string): boolean {
  const chat = botChats.rows(change.store).get(chatId)
  if (chat?.state !== 'talking') return false
  const authorId = chat.bots[turn % chat.bots.length] ?? chat.startedBy
  sayInBotChat(change, chat, { authorId, kind: 'bot', text })
  return true
}

function conclude(change: Change, chatId: string, { botId, placeId, messageId }: Speech) {
  const chat = botChats.rows(change.store).get(chatId)
  if (chat?.state === 'talking') endBotChat(change, chat, botId, { place: placeId, messageId })
}
