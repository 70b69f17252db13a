import type { PlanView, Standing } from '#modules/billing/data.ts'
import { PlanChoiceDialog } from './plan-choice-dialog.tsx'
import { planUsageModel } from './plan-usage-model.ts'
import { PlanUsageView } from './plan-usage-view.tsx'
import type { PaymentState } from './use-payment.ts'

const DOLLAR = 1_000_000
const nothing = () => {}

export const sampleStanding = (leftMicros: number, fields: Partial<Standing> = {}): Standing => ({
  plan: 'pro',
  paid: true,
  subscribed: true,
  renewsAt: '2126-12-01T00:00:00.000Z',
  billingPeriodStart: '2026-11-01T00:00:00.000Z',
  caps: { aiNeuronsPerMonth: 0, sandboxSecondsPerMonth: 0 },
  used: { aiNeurons: 0, sandboxSeconds: 0 },
  credits: {
    includedMicros: 20 * DOLLAR,
    usedMicros: 20 * DOLLAR - leftMicros,
    remainingMicros: leftMicros,
    out: leftMicros === 0,
  },
  breakdown: [{ model: 'anthropic/claude-sonnet-5.5', aiNeurons: 900_000, sandboxSeconds: 72_000 }],
  meters: [
    { meter: 'aiNeurons', quantity: 900_000, costMicros: 9.9 * DOLLAR },
    { meter: 'sandboxSeconds', quantity: 72_000, costMicros: 2 * DOLLAR },
  ],
  withinCaps: true,
  aiWithinCap: true,
  sandboxWithinCap: true,
  ...fields,
})

export const samplePlan = (standing: Standing | null, fields: Partial<PlanView> = {}): PlanView => ({
  standing,
  plan: 'pro',
  name: 'Pro',
  price: '$20 a month',
  offers: [
    { id: 'free', name: 'Free', price: 'Free', includes: ['$2 of credits to begin with'] },
    { id: 'max', name: 'Max', price: '$100 a month', includes: ['$100 of credits each month'] },
  ],
  resetsAt: '2126-12-01T00:00:00.000Z',
  paused: true,
  ...fields,
})

export const sampleStarter = (remainingMicros: number) =>
  samplePlan(null, {
    plan: 'free',
    name: 'Free',
    starter: { userId: 'me', grantMicros: 2 * DOLLAR, spentMicros: 0, heldMicros: 0, remainingMicros },
  })

const view = (plan: PlanView | undefined, payment?: PaymentState, error?: string) => (
  <PlanUsageView
    model={plan && planUsageModel(plan)}
    error={error}
    payment={payment}
    onUpgrade={nothing}
    onManage={nothing}
    onReopen={nothing}
    onCancel={nothing}
    onCheck={nothing}
    onRetry={nothing}
    onBuy={nothing}
    onTopUp={nothing}
  />
)

export const examples = {
  loading: view(undefined),
  unreachable: view(undefined, undefined, "harborloom can't reach billing right now."),
  'little is left, a payment waits': view(samplePlan(sampleStanding(4 * DOLLAR)), { kind: 'waiting' }),
  'nothing is left': view(samplePlan(sampleStanding(0)), { kind: 'unseen' }),
  'the starter credit': view(sampleStarter(0.3 * DOLLAR), { kind: 'changed', what: 'credits' }),
  'a card that was declined': view(
    samplePlan(sampleStanding(12 * DOLLAR), { paymentFailed: { at: 0, for: 'subscription' } }),
    { kind: 'checking' },
  ),
}

export const coveringExamples = {
  'choosing a plan': (
    <PlanChoiceDialog open current="Pro" offers={samplePlan(null).offers} onOpenChange={nothing} onContinue={nothing} />
  ),
}
