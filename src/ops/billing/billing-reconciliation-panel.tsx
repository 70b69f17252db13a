import type { ReactNode } from 'react'
import { MwStackTraceChart } from '#design/charts/chart.tsx'
import type { OpsTelemetry } from '#modules/ops/telemetry.ts'
import { signedPercent } from '../parts/ops-numbers.ts'
import { OpsEmpty } from '../parts/ops-panel.tsx'
import { driftText } from './billing-drift.ts'
import { FlagPanel } from './flag-panel.tsx'

type BillingReconciliationPanelProps = {
  readonly entries: OpsTelemetry['billingDrift']
  /** In percent, either way. */
  readonly ceiling: number
  readonly control: ReactNode
}

/** How far what we charge is from what the providers bill. */
export const BillingReconciliationPanel = ({ entries, ceiling, control }: BillingReconciliationPanelProps) => (
  <FlagPanel
    title="Billing reconciliation"
    subtitle="Daily signed variance between upstream AI provider invoices and Wallet ledger charges"
    tag="charge-check cron · ±limit"
    caption="Signed drift · last 14 days"
    value={signedPercent(entries.at(-1)?.driftPct)}
    explanation={driftText(entries.at(-1), ceiling)}
    controlCaption="Alert ceiling · charge-gap-share"
    control={control}
  >
    {entries.length === 0 ? (
      <OpsEmpty
        title="No charge-check runs recorded yet"
        description="Daily reconciliation results from the nightly charge-check cron appear here automatically."
      />
    ) : (
      <DriftChart entries={entries} ceiling={ceiling} />
    )}
  </FlagPanel>
)

function DriftChart({ entries, ceiling }: Omit<BillingReconciliationPanelProps, 'control'>) {
  const highest = Math.max(ceiling + 2, 6, ...entries.map(({ driftPct }) => Math.abs(driftPct) + 1))
  return (
    <MwStackTraceChart
      kind="line"
      unit="percent"
      label="Daily billing reconciliation drift against ceiling"
      // A day that couldn't be compared leaves a gap: at 0 it would look like a match.
      data={entries.map(({ day, driftPct, problem }) => ({ day: day.slice(5), drift: problem ? null : driftPct }))}
      x="day"
      series={[{ key: 'drift', label: 'Daily drift %', tone: 'accent' }]}
      referenceLines={[
        { axis: 'y', value: ceiling, label: `+${ceiling}% ceiling`, tone: 'destructive' },
        { axis: 'y', value: 0, label: 'Exact match', tone: 'neutral' },
        { axis: 'y', value: -ceiling, label: `-${ceiling}% floor`, tone: 'destructive' },
      ]}
      yDomain={[-highest, highest]}
    />
  )
}
