import type { PlanView } from '#modules/billing/data.ts'

/** What a plan or the starter credit gives, and what is left of it. */
export type PlanBalance = {
  readonly includedMicros: number
  readonly usedMicros: number
  readonly leftMicros: number
  /** It is given anew each month. */
  readonly resets: boolean
  /** When that is next, if it is known. */
  readonly resetsAt?: number
}

/** A fifth is little. */
const LOW_SHARE = 0.2

export function planBalance({ standing, starter, resetsAt }: PlanView, now = Date.now()): PlanBalance | undefined {
  const credits = standing?.credits
  if (credits) {
    const next = Date.parse(resetsAt ?? standing.billingPeriodStart)
    return {
      includedMicros: credits.includedMicros,
      usedMicros: credits.usedMicros,
      leftMicros: credits.out ? 0 : credits.remainingMicros,
      resets: true,
      // The start of a period may be all that is known, and it is past.
      ...(next > now && { resetsAt: next }),
    }
  }
  if (!starter?.grantMicros) return undefined
  const { grantMicros, remainingMicros } = starter
  return {
    includedMicros: grantMicros,
    usedMicros: grantMicros - remainingMicros,
    leftMicros: remainingMicros,
    resets: false,
  }
}

export function balanceState({ includedMicros, leftMicros }: PlanBalance): 'out' | 'low' | 'ok' {
  if (leftMicros <= 0) return 'out'
  return leftMicros <= includedMicros * LOW_SHARE ? 'low' : 'ok'
}
