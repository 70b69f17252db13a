import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count } from '../fields.ts'
import { onlyBackend } from '../offered.ts'
import * as data from './data.ts'
import { unoffered } from './parts.ts'

const { day, id, micros, someText } = data

const feeds = {
  ...unoffered,
  effect: 'write',
  consequence: onlyBackend,
  errors: {},
  capability: 'billing.feed',
} as const

/** What the backend’s own jobs report. */
export const feedCommands = {
  reportUse: {
    ...feeds,
    description: 'Count one step of a model, for the person or the first wallet that may pay for it.',
    input: z.object({
      stepId: id,
      userId: id,
      projectId: id,
      placeId: id,
      sessionId: z.string().optional(),
      model: someText,
      amounts: data.UsageAmounts,
      sandboxSeconds: z.number().min(0).default(0),
      wallets: z.array(data.WalletCandidate).optional(),
    }),
    output: z.object({ counted: z.literal(true), payer: id, aiNeurons: count }),
    emits: ['usageReported'],
    example: {
      stepId: 'step-1',
      userId: 'a-1',
      projectId: 'project-1',
      placeId: 'project-1',
      model: 'maker/model',
      amounts: { inputTokens: 900, outputTokens: 100, totalTokens: 1000 },
    },
  },
  takeEvent: {
    ...feeds,
    description: 'Take in what the payment platform tells, once.',
    input: z.object({
      eventId: id,
      person: id,
      type: someText,
      occurredAt: data.time,
      data: data.EventData.optional(),
    }),
    output: z.object({ accepted: z.boolean(), repeat: z.boolean(), mail: data.Mail, notice: data.BillingNotice }),
    emits: ['eventTaken'],
    example: { eventId: 'event-1', person: 'a-1', type: 'payment.failed', occurredAt: 1_795_780_000_000 },
  },
  starterHold: {
    ...feeds,
    description: 'Hold some of a person’s first credit for a reply, let it go, or spend it.',
    input: z.object({ userId: id, replyId: id, micro: micros, action: z.enum(['hold', 'release', 'spend']) }),
    output: data.StarterBalance,
    example: { userId: 'a-1', replyId: 'reply-1', micro: 20_000, action: 'hold' },
  },
  trackTurn: {
    ...feeds,
    description: 'Follow the replies that run at once on little credit.',
    input: z.object({
      payer: id,
      replyId: id,
      action: z.enum(['start', 'end', 'stop', 'lowCost']),
      botKey: id.optional(),
      day: day.optional(),
    }),
    output: z.object({ busy: z.boolean(), stopped: count, lowCostCount: count }),
    example: { payer: 'a-1', replyId: 'reply-1', action: 'start' },
  },
  recordProjectSpend: {
    ...feeds,
    description: 'Add to what a project spent in a month.',
    input: z.object({ payer: id, projectId: id, month: someText, micros }),
    output: data.ProjectSpend,
    example: { payer: 'a-1', projectId: 'project-1', month: '2026-11', micros: 20_000 },
  },
  recordHouseUse: {
    ...feeds,
    description: 'Record what the service itself pays for on a server.',
    input: z.object({ serverId: id, hour: someText, feature: someText, tokens: count, micro: micros }),
    output: data.HouseUse,
    example: { serverId: 's-1', hour: '2026-11-27T12', feature: 'summaries', tokens: 800, micro: 400 },
  },
  recordChargeCheck: {
    ...feeds,
    description: 'Store how a day’s count compares with what was billed.',
    input: z.object({
      day,
      rows: z.array(data.ChargeCheckRow),
      vercelTotalDay: day.optional(),
      vercelTotalUsd: z.number().optional(),
    }),
    output: data.ChargeCheck,
    example: { day: '2026-11-26', rows: [{ provider: 'openai', oursUsd: 1.5, billedUsd: 1.48, gap: 0.0135 }] },
  },
  listChargeChecks: {
    ...feeds,
    description: 'Read the last days’ checks and, for one day, what each model cost.',
    effect: 'read',
    consequence: null,
    input: z.object({ days: z.int().min(1).max(60).default(14), day: day.optional() }),
    output: z.object({
      checks: z.array(data.ChargeCheck),
      aiCharges: z.array(data.AiCharge),
      vercelTotalUsd: z.number().nullable(),
    }),
    example: { day: '2026-11-26' },
  },
} as const satisfies Record<string, CommandSpec>
