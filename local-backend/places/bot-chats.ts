import { botChat as contract } from '#modules/bot-chat/contract.ts'
import type { BotChat, ChatMessage } from '#modules/bot-chat/data.ts'
import { recordsOf } from '../records/records.ts'
import type { Change, Payload } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { mayInScope } from './scopes.ts'

/** After so many replies without a person a chat ends by itself. */
const TURN_LIMIT = 12

export const botChats = recordsOf(contract, 'BotChat', {
  may: ({ store, userId }, { readFrom, bots }, right) =>
    bots?.includes(userId) || (readFrom !== undefined && mayInScope(store, userId, readFrom, right)),
})

type Row = BotChat['rows'][number]

/** What was said in a chat, by its number. */
export const botChatMessages = (store: Store, chatId: string) => store.table<ChatMessage>(`botChatMessages ${chatId}`)

type Start = Pick<BotChat, 'bots' | 'why' | 'origin'>

/** The first of the bots begins it. */
export function startBotChat(change: Change, { bots, why, origin }: Start): BotChat {
  const { now, newId } = change
  const id = newId()
  const [startedBy = ''] = bots
  return botChats.make(
    change,
    {
      id,
      placeId: `botchat:${id}`,
      readFrom: origin.kind === 'message' ? origin.place : `server:${origin.serverId}`,
      bots,
      startedBy,
      origin,
      actsFor: origin.kind === 'message' ? { kind: 'person', id: origin.by } : { kind: 'maker', botId: origin.botId },
      why,
      turns: 0,
      totalTurns: 0,
      turnLimit: TURN_LIMIT,
      rows: [{ id: '1:started', kind: 'started', at: now, by: startedBy }],
    },
    'started',
  )
}

export function endBotChat(change: Change, known: BotChat, by: string, answer?: BotChat['answer']): BotChat {
  const rows = withRow(change, known, 'ended', by, answer && 'answered')
  return move(change, known, 'ended', { state: 'ended', answer, endedAt: change.now, rows })
}

export function stopBotChat(change: Change, known: BotChat, by: string): BotChat {
  const rows = withRow(change, known, 'stopped', by)
  return move(change, known, 'stopped', { state: 'stopped', stoppedBy: by, endedAt: change.now, rows })
}

type Said = Pick<ChatMessage, 'authorId' | 'kind' | 'text' | 'clientKey'>

/** A bot's reply is a turn, and the last one ends the chat. A person's message makes it talk on. */
export function sayInBotChat(change: Change, known: BotChat, said: Said): { chat: BotChat; message: ChatMessage } {
  const { store, now } = change
  const messages = botChatMessages(store, known.id)
  const n = messages.size + 1
  const message = { ...said, id: `botchat:${known.id}:${n}`, n, at: now }
  messages.put(String(n), message)
  const next = said.kind === 'bot' ? afterTurn(change, known, said.authorId) : afterPerson(change, known, said.authorId)
  return { chat: move(change, known, 'said', next, { message }), message }
}

function afterTurn(change: Change, known: BotChat, by: string): Partial<BotChat> {
  const turns = known.turns + 1
  const counted = { turns, totalTurns: known.totalTurns + 1 }
  if (turns < known.turnLimit) return counted
  return { ...counted, state: 'ended', endedAt: change.now, rows: withRow(change, known, 'ended', by, 'turn-limit') }
}

function afterPerson(change: Change, known: BotChat, by: string): Partial<BotChat> {
  if (known.state === 'talking') return { turns: 0 }
  const notOver = { stoppedBy: undefined, endedAt: undefined, answer: undefined }
  return { ...notOver, turns: 0, state: 'talking', rows: withRow(change, known, 'resumed', by) }
}

const withRow = ({ now }: Change, { rows }: BotChat, kind: Row['kind'], by: string, why?: Row['why']): Row[] => [
  ...rows,
  { id: `${rows.length + 1}:${kind}`, kind, at: now, by, why },
]

function move<Event extends 'ended' | 'stopped' | 'said'>(
  { store, now, publish }: Change,
  known: BotChat,
  event: Event,
  fields: Partial<BotChat>,
  more: object = {},
): BotChat {
  const chat = { ...known, ...fields, updatedAt: now }
  botChats.rows(store).put(chat.id, chat)
  publish(contract, event, { ...chat, from: known.state, ...more } as Payload<typeof contract, Event>)
  return chat
}
