import type { PlanView } from '#modules/billing/data.ts'

/** What a person may use, and what is left of it. */
export type PlanBalance = {
  readonly includedMicros: number
  readonly usedMicros: number
  readonly leftMicros: number
  /** A plan's credits are given anew each month; without a plan they were bought and last. */
  readonly kind: 'monthly' | 'bought' | 'starter'
  /** When monthly credits are next given, if it is known. */
  readonly resetsAt?: number
}

/** A fifth is little. */
const LOW_SHARE = 0.2

export function planBalance({ standing, starter, resetsAt }: PlanView): PlanBalance | undefined {
  const credits = standing?.credits
  if (credits)
    return {
      includedMicros: credits.includedMicros,
      usedMicros: credits.usedMicros,
      leftMicros: credits.out ? 0 : credits.remainingMicros,
      kind: standing.subscribed === false ? 'bought' : 'monthly',
      ...(resetsAt && { resetsAt: Date.parse(resetsAt) }),
    }
  if (!starter?.grantMicros) return undefined
  const { grantMicros, remainingMicros } = starter
  return {
    includedMicros: grantMicros,
    usedMicros: grantMicros - remainingMicros,
    leftMicros: remainingMicros,
    kind: 'starter',
  }
}

export function balanceState({ includedMicros, leftMicros }: PlanBalance): 'out' | 'low' | 'ok' {
  if (leftMicros <= 0) return 'out'
  return leftMicros <= includedMicros * LOW_SHARE ? 'low' : 'ok'
}
