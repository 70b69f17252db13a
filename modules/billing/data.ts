import { safeRecord, z } from '#core/zod.ts'
import { count, filledText } from '../fields.ts'

/** Of people, wallets, payers and steps. */
export const id = filledText(200)
export const day = z.string().regex(/^\d{4}-\d{2}-\d{2}$/)
/** Milliseconds since 1970. */
export const time = z.number()
export const someText = z.string().min(1)

/** Millionths of a dollar. */
export const micros = count
export const boundedMicros = z.int().min(0).max(10_000_000_000)
export const creditAmount = z
  .int()
  .min(20_000_000)
  .max(500_000_000)
  .multipleOf(20_000_000)
  .describe('In millionths of a dollar: 20 to 500 dollars, in steps of 20')

export const PersonalPlan = z.enum(['pro', 'max'])
export const SeatPlan = z.enum(['business', 'business-yearly'])
const PaymentFor = z.enum(['subscription', 'auto_top_up'])
export const Mail = z.enum(['low', 'out', 'payment']).nullable().describe('The notice to send')

export const Credits = z.object({
  includedMicros: z.number(),
  usedMicros: z.number(),
  remainingMicros: z.number(),
  out: z.boolean(),
  balanceMicros: z.number().optional(),
  owedMicros: z.number().optional(),
})

/** Adds credit by itself, whenever little is left. */
export const topUpTerms = {
  enabled: z.boolean(),
  thresholdMicros: boundedMicros.describe('Top up when less is left'),
  amountMicros: boundedMicros,
  monthlyLimitMicros: boundedMicros,
}

export const AutoTopUp = z.object({
  ...topUpTerms,
  chargedThisMonthMicros: z.number().optional(),
  offReason: z.string().nullish(),
})

export const Seats = z.object({
  count: z.number(),
  priceCents: z.number().nullable(),
  nextBillCents: z.number().nullable(),
  nextBillAt: z.string().nullable(),
})

export const SeatChange = z.object({
  seats: z.number(),
  before: z.number(),
  changed: z.boolean(),
  paymentNeeded: z.boolean(),
})

/** What a payer's plan allows in this period, and what was used of it. */
export type Standing = z.output<typeof Standing>
export const Standing = z.object({
  plan: z.string(),
  paid: z.boolean(),
  billingPeriodStart: z.string(),
  caps: z.object({ aiNeuronsPerMonth: z.number(), sandboxSecondsPerMonth: z.number() }),
  used: z.object({ aiNeurons: z.number(), sandboxSeconds: z.number() }),
  subscribed: z.boolean().optional(),
  renewsAt: z.string().optional(),
  breakdown: z
    .array(
      z.object({
        model: z.string().optional(),
        source: z.string().optional(),
        aiNeurons: z.number().optional(),
        sandboxSeconds: z.number().optional(),
      }),
    )
    .optional(),
  credits: Credits.nullable(),
  meters: z.array(z.object({ meter: z.string(), quantity: z.number(), costMicros: z.number() })).optional(),
  autoTopUp: AutoTopUp.nullish(),
  seats: Seats.nullish(),
  withinCaps: z.boolean(),
  aiWithinCap: z.boolean(),
  sandboxWithinCap: z.boolean(),
})

export const WalletStanding = Standing.extend({
  wallet: z.boolean().optional().describe('Whether a shared wallet pays'),
  byPerson: z.array(z.object({ person: z.string(), usedMicros: z.number() })).optional(),
})

/** A wallet that may pay for a step. */
export const WalletCandidate = z.object({ payer: id, person: id, monthlyLimitMicros: micros.optional() })

export const PlanOption = z.object({
  id: z.enum(['free', ...PersonalPlan.options]),
  name: z.string(),
  price: z.string(),
  includes: z.array(z.string()),
})

/** What a person was told about payments. */
export const BillingNotice = z.object({
  userId: id,
  clearedAt: time.optional(),
  paidAt: time.optional(),
  paymentAt: time.optional(),
  paymentFor: PaymentFor.optional(),
  mailed: safeRecord(z.string(), time).default({}),
})

export type WalletAdd = z.output<typeof WalletAdd>
export const WalletAdd = z.object({
  eventId: id,
  walletId: id,
  by: id,
  micros,
  at: time,
  how: z.enum(['bought', 'moved']),
  pendingUntil: time.optional().describe('When the credit can be used'),
})

/** The credit that a new person gets. */
export const StarterBalance = z.object({
  userId: id,
  grantMicros: micros,
  spentMicros: micros,
  heldMicros: micros,
  remainingMicros: micros,
})

export const UsageAmounts = z.object({
  inputTokens: count,
  outputTokens: count,
  totalTokens: count,
  cachedInputTokens: count.optional(),
  cost: z.string().optional().describe('In dollars'),
})

export const UseReport = z.object({
  id,
  person: id,
  aiNeurons: z.number(),
  sandboxSeconds: z.number(),
  model: z.string().optional(),
  bot: z.string().optional(),
  project: z.string().optional(),
  source: z.string().optional(),
  tokens: z.object({ input: z.number(), output: z.number(), cached: z.number() }).optional(),
  by: z.string().optional(),
})

/** What a provider of models billed for a day, beside what was counted here. */
export const ChargeCheckRow = z.object({
  provider: z.enum(['cloudflare', 'vercel', 'anthropic', 'openai']),
  oursUsd: z.number(),
  billedUsd: z.number().nullable(),
  gap: z.number().nullable().describe('The difference, as a share of what was billed'),
  problem: z.string().optional(),
})

export const ChargeCheck = z.object({ day, rows: z.array(ChargeCheckRow), at: time })

export const AiCharge = z.object({ model: z.string(), micro: z.number() })

export const ProjectSpend = z.object({ projectId: id, month: someText, micros })

/** What the service itself pays for on a server in an hour. */
export const HouseUse = z.object({
  serverId: id,
  hour: someText,
  feature: someText,
  calls: count,
  tokens: count,
  micro: micros,
  sent: z.boolean(),
})

/** Details of what the payment platform tells. */
export const EventData = z.object({
  buyer: z.string().optional(),
  from: z.string().optional(),
  for: z.string().optional(),
  plan: z.string().optional(),
  pausesAt: z.string().optional(),
  amountMicros: z.number().optional(),
  autoTopUp: z.boolean().optional(),
})

export type PlanView = z.output<typeof PlanView>
export const PlanView = z.object({
  standing: Standing.nullable(),
  plan: z.string(),
  name: z.string(),
  price: z.string().optional(),
  offers: z.array(PlanOption),
  resetsAt: z.string().optional(),
  starter: StarterBalance.optional(),
  paymentFailed: z.object({ at: time, for: PaymentFor }).optional(),
  paused: z.boolean(),
})

export type WalletView = z.output<typeof WalletView>
export const WalletView = z.object({
  walletId: id,
  standing: WalletStanding.nullable(),
  balanceMicros: z.number().nullable(),
  pendingMicros: micros.describe('Credit that can’t be used yet'),
  adds: z.array(WalletAdd).describe('What was added recently'),
})
