import { useState } from 'react'
import { MwStackTraceChart } from '#design/charts/chart.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import type { OpsErrorIssue } from '#modules/ops/data.ts'
import { FilterControl } from '../parts/filter-control.tsx'
import { OpsFigure, OpsPanel } from '../parts/ops-panel.tsx'
import { errorFigures, type SurfaceFilter } from './error-figures.ts'
import { ErrorsTable } from './errors-table.tsx'

const SURFACES = [
  ['all', 'All'],
  ['worker', 'Worker'],
  ['desktop', 'Desktop'],
  ['web', 'Web'],
] as const

type ProductionErrorsPanelProps = {
  readonly errors: readonly OpsErrorIssue[]
  readonly hourlyErrorTotals: readonly number[]
  readonly onResolveError: (id: string, resolved: boolean) => void
}

export function ProductionErrorsPanel({ errors, hourlyErrorTotals, onResolveError }: ProductionErrorsPanelProps) {
  const [surface, setSurface] = useState<SurfaceFilter>('all')
  const [expandedId, setExpandedId] = useState<string>()
  const figures = errorFigures(errors, hourlyErrorTotals, surface)
  return (
    <OpsPanel
      title="Production errors"
      subtitle="24h event stream with shared-scale sparklines so relative spikes compare honestly"
      tag="ops.errors · 24h"
    >
      <MwRow justify="between" align="end" gap={3}>
        <OpsFigure
          caption={`Open error events · ${surface === 'all' ? 'all surfaces' : surface}`}
          value={figures.openEvents}
          explanation={figures.summary}
        />
        <FilterControl label="Filter errors by surface" value={surface} items={SURFACES} onChange={setSurface} />
      </MwRow>
      <MwStackTraceChart
        kind="bar"
        size="small"
        label="Hourly error events over the last 24 hours"
        data={figures.hours}
        x="hour"
        series={[{ key: 'events', label: 'Error events', tone: 'destructive' }]}
      />
      <ErrorsTable
        visibleErrors={figures.visible}
        sharedSparkMax={figures.highestHour}
        expandedId={expandedId}
        onToggleExpand={id => setExpandedId(open => (open === id ? undefined : id))}
        onResolveError={onResolveError}
      />
    </OpsPanel>
  )
}
