import type { OpsTelemetry } from '#modules/ops/telemetry.ts'

type DriftEntry = Pick<OpsTelemetry['billingDrift'][number], 'driftPct' | 'problem'>

/** Whether our count of a day matches the invoice. What was never compared doesn't match. */
export function driftState(
  entry: DriftEntry | undefined,
  ceiling: number,
): 'in-sync' | 'over' | { readonly problem: string } {
  if (entry?.problem) return { problem: entry.problem }
  return entry && Math.abs(entry.driftPct) > ceiling ? 'over' : 'in-sync'
}

export function driftText(last: (DriftEntry & { readonly provider: string }) | undefined, ceiling: number): string {
  if (!last) return 'Waiting for nightly charge-check ledger runs.'
  const state = driftState(last, ceiling)
  if (state === 'over') return `Exceeds ±${ceiling}% ceiling (${last.provider})`
  if (state === 'in-sync') return `Within ±${ceiling}% ceiling · ${last.provider} in sync`
  return `${last.provider} · ${state.problem}`
}
