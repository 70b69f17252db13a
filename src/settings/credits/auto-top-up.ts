import type { OutputOf } from '#core/schema.ts'
import type { AutoTopUp } from '#modules/billing/data.ts'
import { formatMicros } from '../billing/money.ts'

/** Credits that are added by themselves. */
export type TopUp = {
  readonly enabled: boolean
  /** Adds when less than this is left. */
  readonly thresholdMicros: number
  readonly amountMicros: number
  readonly monthlyLimitMicros: number
  readonly chargedThisMonthMicros?: number
  /** Why it went off by itself. */
  readonly offReason?: string
}

export function normalizeAutoTopUp(given: OutputOf<typeof AutoTopUp> | null | undefined): TopUp | undefined {
  if (!given) return undefined
  const { chargedThisMonthMicros, offReason, ...terms } = given
  return { ...terms, ...(chargedThisMonthMicros && { chargedThisMonthMicros }), ...(offReason && { offReason }) }
}

/** What is saved of it; the rest is the backend's to tell. */
export const topUpTerms = ({ enabled, thresholdMicros, amountMicros, monthlyLimitMicros }: TopUp) => ({
  enabled,
  thresholdMicros,
  amountMicros,
  monthlyLimitMicros,
})

/** `from` is where the money comes from, when that isn't plain. */
export const topUpWords = (topUp: TopUp, from = ''): string =>
  `Adds ${formatMicros(topUp.amountMicros)}${from} when the balance drops below ${formatMicros(topUp.thresholdMicros)}, up to ${formatMicros(topUp.monthlyLimitMicros)} a month.`
