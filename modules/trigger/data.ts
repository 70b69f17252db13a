import { z } from '#core/zod.ts'
import { count, dateTime, filledText, id, Party, trimmedText } from '../fields.ts'

export const triggerStates = ['proposed', 'on', 'paused', 'ended', 'stopped'] as const
export const TriggerState = z.enum(triggerStates)

export type TriggerKind = z.output<typeof TriggerKind>
export const TriggerKind = z.enum([
  'schedule',
  'pullRequest',
  'channel',
  'reminder',
  'change',
  'check',
  'github',
  'webhook',
])

type Standing = Pick<Trigger, 'state' | 'reason'>

/** Those that run, or would after a pause. One whose maker left rests anyway, until somebody takes it over. */
export const lastingTriggers = <Known extends Standing>(triggers: readonly Known[]): readonly Known[] =>
  triggers.filter(({ state, reason }) => state === 'on' || (state === 'paused' && reason !== makerLeftReason))

/** Whether nothing is left on. A project is paused when this holds for its triggers. */
export function areAllPaused(triggers: readonly Standing[]): boolean {
  const known = lastingTriggers(triggers)
  return known.length > 0 && known.every(({ state }) => state === 'paused')
}

/** The reason of a trigger that was paused when its maker left. A failed run says the same with a full stop. */
export const makerLeftReason = 'The person who made it left the project'

export const triggerName = trimmedText(120)
export const words = trimmedText(4000)
export const cause = filledText(300).describe('The key of what made it fire. Each fires a trigger once')

export type Repeat = z.output<typeof Repeat>
export const Repeat = z.object({
  every: z.enum(['once', 'hour', 'day', 'weekdays', 'week', 'minutes', 'cron']),
  time: z
    .string()
    .regex(/^([01]\d|2[0-3]):[0-5]\d$/)
    .describe('From 00:00 to 23:59'),
  timeZone: filledText(64).describe('In which the time and the date are read'),
  date: z
    .string()
    .regex(/^\d{4}-\d{2}-\d{2}$/)
    .optional()
    .describe('The day of a `once` run'),
  weekday: z.int().min(0).max(6).optional().describe('Of a `week` run, from Sunday'),
  intervalMinutes: z.int().min(5).max(720).optional().describe('Of `minutes` runs'),
  cron: trimmedText(100).optional(),
})

/** What a trigger follows. */
export type Source = z.output<typeof Source>
export const Source = z.object({
  kind: filledText(40),
  key: filledText(300).describe('For a webhook, the SHA-384 or SHA-512 digest of its token, in hex'),
})

export type Trigger = z.output<typeof Trigger>
export const Trigger = z.object({
  id: z.string(),
  placeId: z.string(),
  kind: TriggerKind,
  name: triggerName.optional(),
  what: words.describe('What to do when it fires'),
  postsIn: id.optional().describe('Where it posts'),
  target: Party.optional().describe('Who gets the words in place of the project’s coordinator'),
  source: Source.optional(),
  repeat: Repeat.optional(),
  state: TriggerState,
  madeBy: z.string().describe('The person for whom the work acts'),
  stoppedBy: z.string().optional(),
  reason: z.string().optional().describe('Why it was stopped, ended or paused'),
  nextAt: dateTime.optional(),
  failures: count,
  createdAt: dateTime,
  updatedAt: dateTime,
})

export type Firing = z.output<typeof Firing>
export const Firing = z.object({
  id: z.string(),
  triggerId: z.string(),
  placeId: z.string(),
  kind: TriggerKind,
  name: triggerName.optional(),
  what: words,
  note: words.optional().describe('Details of what came in, read below the words'),
  cause,
  at: dateTime,
  outcome: z.enum(['ran', 'skipped', 'failed']),
  why: z.string().optional().describe('Why it was skipped or failed'),
  to: Party.describe('Who got the words'),
  actedFor: z.string(),
  firedBy: z.string(),
})

export const Removed = z.object({ id: z.string(), placeId: z.string(), removedBy: z.string(), removedAt: dateTime })
