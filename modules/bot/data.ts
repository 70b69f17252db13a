import { z } from '#core/zod.ts'
import { count, dateTime, filledText, id, textUpTo, trimmedText, trimmedTextUpTo } from '../fields.ts'
import { pageOf } from '../paging.ts'

export const botName = z
  .string()
  .check(
    z.trim(),
    z.regex(
      /^[\p{L}\d][\p{L}\d_-]{0,19}$/u,
      'A name is one word of up to 20 letters, digits, - or _, like Scout or release-notes',
    ),
  )
export const job = trimmedText(4000)
export const personality = trimmedTextUpTo(500)
/** The seed of the bot's drawn face. */
export const face = trimmedTextUpTo(40)
/** A bot without one is routed to a model that suits its job. */
export const modelId = trimmedText(100)
export const email = z.email().check(z.maxLength(254))

/** What a template's link ends with. */
export const templateCode = z.string().regex(/^[\w-]{1,64}$/)

/** How a bot picks its model. */
export const RoutingPolicy = z.object({
  preset: z.enum(['balanced', 'fast', 'quality', 'custom']),
  instructions: trimmedTextUpTo(2000).optional().describe('Written guidance for the router'),
  fallback: modelId.optional(),
  models: z.array(modelId).max(20).optional().describe('The models the router may choose from'),
})

export type Bot = z.output<typeof Bot>
export const Bot = z.object({
  id: id.describe('Also its user id: a message that the bot writes names it as the author'),
  name: botName,
  face: face.optional(),
  personality: personality.optional(),
  job,
  model: modelId.optional(),
  placeId: id.describe('Its home: where it was made and where it answers first'),
  alsoIn: z.array(id).describe('The places it joined after that, in the order it joined them'),
  makerId: id,
  paused: z
    .boolean()
    .optional()
    .describe('A paused bot stays listed but doesn’t answer, run routines or take hand-offs'),
  routing: RoutingPolicy.optional(),
  createdAt: dateTime,
  updatedAt: dateTime,
})

/** A bot entered a place other than its home. */
export const Joined = z.object({ id, placeId: id, makerId: id })
/** A bot left a place other than its home. */
export const Left = Joined
export const Removed = z.object({ id, makerId: id, removedAt: dateTime })
export const Page = pageOf(Bot)

/** A ready-made bot to begin with. */
export type Starter = z.output<typeof Starter>
export const Starter = z.object({
  name: botName,
  line: z.string().min(1).describe('What it is good for, in one line'),
  job,
  tone: personality,
  face,
})

export const plugins = z.array(filledText(120)).max(50)
export const connectors = z.array(z.object({ name: filledText(120), url: filledText(500) })).max(50)

/** What the bot does every day. */
const TemplateRoutine = z.object({
  text: filledText(2000),
  time: z
    .string()
    .regex(/^([01]\d|2[0-3]):[0-5]\d$/)
    .describe('From 00:00 to 23:59'),
  timeZone: filledText(64),
})
export const routines = z.array(TemplateRoutine).max(50)

/** A bot as it was when its maker shared it. */
export type BotTemplate = z.output<typeof BotTemplate>
export const BotTemplate = z.object({
  code: templateCode,
  botId: id,
  by: id,
  name: botName,
  job,
  face,
  personality: personality.optional(),
  model: modelId.optional(),
  routing: RoutingPolicy.optional(),
  plugins,
  connectors,
  routines,
  createdAt: dateTime,
})

/** E-mail invitations to a template. */
export const InviteReservation = z.object({
  code: templateCode,
  emails: z.array(email),
  /** How many of the given addresses were not reserved. */
  skipped: count,
  senderId: id,
  botName,
  botJob: job,
  /** Who made the template. */
  botBy: id,
  at: dateTime,
})

/** One bot's part in a decision. */
const DecisionScore = z.object({
  botId: id,
  name: z.string().min(1),
  quiet: z.number(),
  react: z.number(),
  say: z.number(),
  annoyance: z.number(),
  outcome: z.enum(['quiet', 'react', 'say', 'held', 'no_answer']),
})

const decision = {
  placeId: id,
  messageId: id.describe('What they heard'),
  why: z.enum(['message', 'reaction']),
  model: filledText(120).describe('The model that decided'),
  emoji: textUpTo(40).optional(),
  error: textUpTo(500).optional(),
  bots: z.array(DecisionScore).max(50),
}

/** How the bots of a place decided whether to answer a message or reaction. */
export type BotDecision = z.output<typeof BotDecision>
export const BotDecision = z.object({ id, botId: id, at: dateTime, ...decision })
/** A decision about to be kept. `id` is the bot it is kept for. */
export const NewDecision = z.object({ id, ...decision })
