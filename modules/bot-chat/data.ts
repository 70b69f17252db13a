import { z } from '#core/zod.ts'
import { chatPlaceId, count, dateTime, filledText, id, textUpTo } from '../fields.ts'

export const botChatStates = ['talking', 'ended', 'stopped'] as const
export const clientKey = filledText(64)

/** What a chat started from. */
export type Origin = z.output<typeof Origin>
export const Origin = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('message'), place: chatPlaceId, messageId: id, by: id }),
  z.object({ kind: z.literal('routine'), botId: id, triggerId: id, firingId: id, serverId: id }),
])

const ActsFor = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('person'), id }),
  z.object({ kind: z.literal('maker'), botId: id }),
])

const Row = z.object({
  id: id.describe('`<count>:<kind>`, so that a repeated event still writes one row'),
  kind: z.enum(['started', 'ended', 'stopped', 'resumed']),
  at: dateTime,
  by: id.optional(),
  why: z.enum(['answered', 'ended', 'turn-limit']).optional(),
})

export const Answer = z.object({ place: z.string(), messageId: id })

/** A chat between bots, without what is said in it. */
export type BotChat = z.output<typeof BotChat>
export const BotChat = z.object({
  id,
  placeId: z.string().describe('`botchat:<id>`, under which its messages are kept'),
  readFrom: z
    .string()
    .describe('The place whose readers can read it: where it started, or `server:<id>` when a routine started it'),
  bots: z.array(id).min(2),
  startedBy: id,
  origin: Origin,
  actsFor: ActsFor,
  why: z.string(),
  state: z.enum(botChatStates),
  stoppedBy: id.optional(),
  answer: Answer.optional().describe('The message that holds the starter’s answer'),
  endedAt: dateTime.optional(),
  turns: count.describe('Replies by bots since it started or a person last wrote in it'),
  totalTurns: count,
  turnLimit: z.int().min(1).describe('The turn after which it ends'),
  rows: z.array(Row).describe('Its history, without what was said'),
  createdAt: dateTime,
  updatedAt: dateTime,
})

export type ChatMessage = z.output<typeof ChatMessage>
export const ChatMessage = z.object({
  id: id.describe('`botchat:<chat>:<n>`'),
  n: z.int().min(1).describe('Its number in the chat'),
  authorId: id,
  kind: z.enum(['text', 'bot']).describe('A person’s text or a bot’s reply'),
  text: textUpTo(20_000),
  at: dateTime.describe('Always later than that of the message before'),
  clientKey: clientKey.optional(),
})
