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
