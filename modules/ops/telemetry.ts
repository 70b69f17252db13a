import { z } from '#core/zod.ts'
import { count, textUpTo } from '../fields.ts'
import { opsId, shortText } from './data.ts'

export const windowDays = z.union([z.literal(7), z.literal(14), z.literal(30)])

const percent = z.number()

const series = z.array(z.object({ day: shortText, current: count, previous: count }))

const Marketing = z.object({
  configured: z.boolean().describe('Whether the site’s visits are measured'),
  visitors: count,
  priorVisitors: count,
  pageviews: count,
  series,
  referrers: z.array(z.object({ referrer: shortText, visitors: count, pageviews: count, sharePct: percent })),
})

const Growth = z.object({
  windowDays,
  totalAccounts: count,
  newAccounts: count,
  priorAccounts: count,
  activeSenders: count,
  series,
  funnel: z.array(z.object({ label: shortText, count, stepPct: percent, overallPct: percent })),
  surfaces: z.array(z.object({ source: shortText, accounts: count, messages: count, sharePct: percent })),
  marketing: Marketing.optional(),
})

const BillingDrift = z.object({
  day: shortText,
  driftPct: percent,
  oursUsd: z.number(),
  billedUsd: z.number().nullable(),
  provider: shortText,
  problem: textUpTo(200).optional(),
})

const VoiceServer = z.object({
  serverId: opsId,
  name: shortText,
  usedHours: z.number().min(0),
  capHours: z.number().min(1),
  over: z.boolean(),
  near: z.boolean(),
})

const Heartbeat = z.object({
  id: opsId,
  label: shortText,
  summary: shortText,
  cells: z.array(
    z.object({
      id: opsId,
      status: z.enum(['operational', 'degraded', 'down', 'empty']),
      label: shortText,
      detail: textUpTo(200),
    }),
  ),
})

/** What the operators watch from afar. */
export type OpsTelemetry = z.output<typeof OpsTelemetry>
export const OpsTelemetry = z.object({
  billingDrift: z.array(BillingDrift),
  voiceServers: z.array(VoiceServer),
  signupHourly: z.array(z.object({ hour: shortText, count })),
  growth: Growth,
  heartbeats: z.array(Heartbeat),
})
