import { useState } from 'react'
import type { OpsTelemetry } from '#modules/ops/telemetry.ts'
import { FilterControl } from '../parts/filter-control.tsx'
import { OpsMeter } from '../parts/ops-meter.tsx'
import { grouped } from '../parts/ops-numbers.ts'
import { OpsEmpty, OpsPanel } from '../parts/ops-panel.tsx'

const MODES = [
  ['step', 'Step %'],
  ['overall', 'Overall %'],
] as const

/** How many people take each step, of those who took the one before, or of all. */
export function ActivationFunnel({ funnel }: Pick<OpsTelemetry['growth'], 'funnel'>) {
  const [mode, setMode] = useState<'step' | 'overall'>('step')
  return (
    <OpsPanel
      title="Activation funnel"
      action={<FilterControl label="Funnel percentage mode" value={mode} items={MODES} onChange={setMode} />}
    >
      {funnel.length === 0 ? (
        <OpsEmpty
          title="No funnel data yet"
          description="Onboarding and first-message conversion appear here once accounts register."
        />
      ) : (
        funnel.map(({ label, count, stepPct, overallPct }) => {
          const percent = mode === 'step' ? stepPct : overallPct
          return <OpsMeter key={label} label={label} value={percent} text={`${grouped(count)} · ${percent}%`} />
        })
      )}
    </OpsPanel>
  )
}
