import type { PlanView } from '#modules/billing/data.ts'
import { normalizeAutoTopUp, type TopUp } from '../credits/auto-top-up.ts'
import { type PlanBalance, planBalance } from './plan-balance.ts'
import { type UsageSplit, usageSplits } from './usage-splits.ts'

/** What the plan page shows. */
export type PlanUsageModel = Pick<PlanView, 'name' | 'offers' | 'paused'> & {
  readonly detail: string
  readonly renewsAt?: number
  /** There is a plan to manage and to pay for. */
  readonly paid: boolean
  readonly balance?: PlanBalance
  /** Nothing was given yet: the starter credit is for those with a verified address. */
  readonly unverified: boolean
  readonly splits: readonly UsageSplit[]
  readonly topUp?: TopUp
  /** What couldn't be paid. */
  readonly paymentFailed?: 'subscription' | 'auto_top_up'
}

export function planUsageModel(plan: PlanView): PlanUsageModel {
  const { name, offers, paused, standing, starter, paymentFailed } = plan
  const paid = standing?.subscribed ?? false
  const renewsAt = paid ? Date.parse(standing?.renewsAt ?? '') : NaN
  const balance = planBalance(plan)
  return {
    name,
    offers,
    paused,
    paid,
    detail: detailOf(plan, paid),
    ...(!Number.isNaN(renewsAt) && { renewsAt }),
    balance,
    unverified: !paid && !starter && standing?.credits === null,
    splits: usageSplits(standing ?? {}, balance?.usedMicros ?? 0),
    topUp: normalizeAutoTopUp(standing?.autoTopUp),
    paymentFailed: paymentFailed?.for,
  }
}

function detailOf({ price, starter }: PlanView, paid: boolean): string {
  if (paid && price) return `${price}.`
  if (!paid && starter) return 'Your free starter credit covers the bots you ask, in DMs and in servers.'
  return 'Covers the bots you ask, in DMs and in servers.'
}
