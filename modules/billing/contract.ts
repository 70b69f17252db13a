import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count, textUpTo } from '../fields.ts'
import * as data from './data.ts'
import { feedCommands } from './feed-commands.ts'
import { refused, unavailable, unoffered } from './parts.ts'

const { creditAmount, id, SeatChange, WalletAdd } = data

const reads = { ...unoffered, effect: 'read', errors: {}, capability: 'billing.read' } as const
const writes = { ...unoffered, effect: 'write', errors: refused, capability: 'billing.write' } as const
/** The answer is the address of a page of the payment platform, which leads back to `returnUrl`. */
const pays = { ...writes, output: z.object({ url: z.string() }) } as const
const page = { returnUrl: z.url(), email: z.email().optional() }

const returnUrl = 'https://app.example/plan/return'

export const billing = defineContract({
  name: 'billing',
  description: 'What people and servers pay: plans, credits, shared wallets and seats.',
  data: {
    Credits: data.Credits,
    AutoTopUp: data.AutoTopUp,
    Seats: data.Seats,
    SeatChange,
    Standing: data.Standing,
    WalletStanding: data.WalletStanding,
    WalletCandidate: data.WalletCandidate,
    PlanOption: data.PlanOption,
    BillingNotice: data.BillingNotice,
    WalletAdd,
    StarterBalance: data.StarterBalance,
    UsageAmounts: data.UsageAmounts,
    UseReport: data.UseReport,
    ChargeCheckRow: data.ChargeCheckRow,
    ChargeCheck: data.ChargeCheck,
    AiCharge: data.AiCharge,
    ProjectSpend: data.ProjectSpend,
    HouseUse: data.HouseUse,
    EventData: data.EventData,
    PlanView: data.PlanView,
    WalletView: data.WalletView,
  },
  requestIds: { keepHours: 24 },
  commands: {
    creditsOut: {
      ...reads,
      description: 'Tell whether a person is out of credit, before something runs for them.',
      input: z.object({ userId: id }),
      output: z.object({ out: z.boolean() }),
      example: { userId: 'a-1' },
    },
    planStatus: {
      ...reads,
      description: 'Read a person’s plan, the plans on offer and what happened to the last payment.',
      input: z.object({ userId: id }),
      output: data.PlanView,
      errors: unavailable,
      example: { userId: 'a-1' },
    },
    checkout: {
      ...pays,
      description: 'Start paying for a personal plan.',
      consequence: 'Starts paying for a plan',
      input: z.object({ userId: id, plan: data.PersonalPlan, ...page }),
      example: { userId: 'a-1', plan: 'pro', returnUrl },
    },
    portal: {
      ...pays,
      description: 'Open the page on which a person manages their paid plan.',
      consequence: 'Opens your billing account',
      input: z.object({ userId: id, returnUrl: page.returnUrl }),
      errors: { ...unavailable, NO_SUBSCRIPTION: { status: 409, message: 'No paid plan to manage yet' } },
      example: { userId: 'a-1', returnUrl },
    },
    buyCredits: {
      ...pays,
      description: 'Start buying credits for a person, or for a shared wallet.',
      consequence: 'Buys credits',
      input: z.object({
        userId: id,
        payer: id.optional().describe('The wallet that gets them'),
        amountMicros: creditAmount,
        ...page,
        saveCard: z.boolean().optional().describe('Keep the card for automatic top-ups'),
        holdHours: count.optional().describe('How long the credit is held before it can be used'),
        label: textUpTo(100).optional(),
      }),
      example: { userId: 'a-1', amountMicros: 20_000_000, returnUrl },
    },
    setAutoTopUp: {
      ...writes,
      description: 'Set how credit is added by itself. A card has to be saved first.',
      consequence: 'Changes what is paid by itself',
      input: z.object({ userId: id, payer: id.optional(), ...data.topUpTerms }),
      output: z.object({ autoTopUp: data.AutoTopUp.nullable() }),
      errors: { ...refused, NEEDS_SAVED_CARD: { status: 409, message: 'Auto top-up needs a saved card first' } },
      example: {
        userId: 'a-1',
        enabled: true,
        thresholdMicros: 5_000_000,
        amountMicros: 20_000_000,
        monthlyLimitMicros: 100_000_000,
      },
    },
    moveCredits: {
      ...writes,
      description: 'Move credits that a person bought into a shared wallet, once for each `transferId`.',
      consequence: 'Moves credits that you bought to others',
      input: z.object({ from: id, to: id, amountMicros: creditAmount, transferId: id }),
      output: z.object({ moved: z.literal(true) }),
      emits: ['creditsMoved'],
      example: { from: 'a-1', to: 'server:s-1', amountMicros: 20_000_000, transferId: 'move-1' },
    },
    walletStatus: {
      ...reads,
      description: 'Read a shared wallet’s balance and what was added to it.',
      input: z.object({ walletId: id }),
      output: data.WalletView,
      example: { walletId: 'server:s-1' },
    },
    seatCheckout: {
      ...pays,
      description: 'Start paying for the seats of a business server.',
      consequence: 'Starts paying for seats',
      input: z.object({ buyer: id, payer: id, plan: data.SeatPlan, quantity: z.int().min(1), ...page }),
      example: { buyer: 'a-1', payer: 'server:s-1', plan: 'business', quantity: 3, returnUrl },
    },
    setSeats: {
      ...writes,
      description: 'Change how many seats a server pays for.',
      consequence: 'Changes how many seats are paid for',
      input: z.object({ payer: id, quantity: z.int().min(1) }),
      output: SeatChange,
      errors: refused,
      emits: ['seatsUpdated'],
      example: { payer: 'server:s-1', quantity: 4 },
    },
    ...feedCommands,
  },
  events: {
    usageReported: {
      description: 'A model’s step was counted.',
      topic: 'billing:{payer}',
      payload: z.object({ stepId: id, payer: id, userId: id, aiNeurons: count }),
    },
    creditsMoved: { description: 'Credits were moved into a wallet.', topic: 'billing:{walletId}', payload: WalletAdd },
    seatsUpdated: {
      description: 'A server pays for more or fewer seats.',
      topic: 'billing:{payer}',
      payload: SeatChange.extend({ payer: id }),
    },
    eventTaken: {
      description: 'Something that the payment platform told was taken in.',
      topic: 'billing:{person}',
      payload: z.object({ eventId: id, person: id, type: z.string(), mail: data.Mail }),
    },
  },
})
