import type { PlanView } from '#modules/billing/data.ts'

/** What a person may use, and what is left of it. */
export type PlanBalance = {
  readonly includedMicros: number
  readonly usedMicros: number
  readonly leftMicros: number
  /** What is left of credits that were bought: they outlast the month. */
  readonly boughtMicros: number
  /** What wasn't bought is given anew each month. */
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
    const resets = standing.subscribed !== false
    // Without a plan, bought credits stand beside the starter credit.
    const starterMicros = resets ? 0 : (starter?.remainingMicros ?? 0)
    const left = credits.out ? 0 : credits.remainingMicros
    return {
      includedMicros: credits.includedMicros + starterMicros,
      usedMicros: credits.usedMicros,
      leftMicros: left + starterMicros,
      boughtMicros: Math.max(0, Math.min(credits.balanceMicros ?? 0, left)),
      resets,
      // The start of a period may be all that is known, and it is past.
      ...(resets && next > now && { resetsAt: next }),
    }
  }
  if (!starter?.grantMicros) return undefined
  const { grantMicros, remainingMicros } = starter
  return {
    includedMicros: grantMicros,
    usedMicros: grantMicros - remainingMicros,
    leftMicros: remainingMicros,
    boughtMicros: 0,
    resets: false,
  }
}

export function balanceState({ includedMicros, leftMicros }: PlanBalance): 'out' | 'low' | 'ok' {
  if (leftMicros <= 0) return 'out'
  return leftMicros <= includedMicros * LOW_SHARE ? 'low' : 'ok'
}
