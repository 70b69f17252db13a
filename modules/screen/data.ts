import { z } from '#core/zod.ts'
import { count, dateTime } from '../fields.ts'

export const walkStates = ['live', 'stopped', 'ended'] as const

/** A bot leads a person around their own screen. */
export type Walk = z.output<typeof Walk>
export const Walk = z.object({
  id: z.string(),
  placeId: z.string().describe('Where the bot asked'),
  botId: z.string(),
  personId: z.string().describe('Who said yes, and whose screen it is'),
  askId: z.string().describe('The ask on which they said yes'),
  state: z.enum(walkStates),
  show: z.string().describe('What the bot said it will show'),
  makes: z.string().optional().describe('What the bot said it will make'),
  steps: count,
  endsAt: dateTime.describe('When it lapses, unless a call is answered first'),
  createdAt: dateTime,
  updatedAt: dateTime,
})

export const CallState = z.enum(['waiting', 'done', 'failed', 'expired'])

/** What a bot asks of the person’s page. */
export type Call = z.output<typeof Call>
export const Call = z.object({
  id: z.string(),
  walkId: z.string(),
  kind: z.enum(['read', 'act', 'suggest']),
  input: z.unknown().describe('What the page’s own tool for agents takes'),
  state: CallState,
  result: z.string().optional(),
  createdAt: dateTime,
})
