import { useState } from 'react'
import { MwStackTraceChart } from '#design/charts/chart.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MutedText } from '#design/type/text.tsx'
import { counted } from '#src/lib/counted.ts'
import type { OpsData } from '../console/ops-data.ts'
import type { DecisionGateway } from '../flags/flag-readings.ts'
import { GatewayControl } from '../flags/gateway-control.tsx'
import { FilterControl } from '../parts/filter-control.tsx'
import { OpsEmpty, OpsFigure, OpsPanel } from '../parts/ops-panel.tsx'
import { GatewayShareMeters } from './gateway-share-meters.tsx'
import { latencyPoints, matchingRuns, type RunFilter, shareOfRuns } from './triage-figures.ts'
import { TriageRunsTable } from './triage-runs-table.tsx'

/** The time in which a run should be judged. */
const TARGET_MS = 1200
const SCALES = { focus: [0, 1500], full: [0, 16_000] } as const

const GATEWAY_NAMES = { vercel: 'Vercel Tesk', cloudflare: 'Cloudflare Marlo' }
const SCALE_ITEMS = [
  ['focus', 'Focus (≤ 1.5s)'],
  ['full', 'Full (16s)'],
] as const

type TriagePanelProps = {
  readonly triage: OpsData['triage']
  readonly activeGateway: DecisionGateway
  readonly onSetFlag: (key: string, value: string) => void
}

/** How fast landed changes are judged, and by whom. */
export function TriagePanel({ triage, activeGateway, onSetFlag }: TriagePanelProps) {
  const [filter, setFilter] = useState<RunFilter>('all')
  const [scale, setScale] = useState<keyof typeof SCALES>('focus')
  const [expandedRunId, setExpandedRunId] = useState<string>()
  const { items, p50Ms, p95Ms, primaryCount, timeoutRescues } = triage
  const runs = matchingRuns(items, filter)
  const total = items.length
  const count = (wanted: RunFilter) => matchingRuns(items, wanted).length
  const verified = items.filter(({ verdict }) => verdict === 'verified').length
  return (
    <OpsPanel
      title="Post-merge triage & gateways"
      subtitle="Individual landed-change latency checks across Vercel Tesk and Cloudflare Marlo"
      tag="Flagship · decision-gateway"
    >
      <MwRow justify="between" align="end" gap={3}>
        <OpsFigure
          caption="Post-merge triage latency · p95"
          value={p95Ms > 0 ? `${p95Ms} ms` : '—'}
          explanation={
            total === 0
              ? 'No post-merge evaluations recorded yet.'
              : `p50 ${p50Ms} ms · ${primaryCount} primary · ${counted(timeoutRescues, 'timeout rescue')}`
          }
        />
        <MwStack gap={1}>
          <MutedText>Primary gateway · instant update</MutedText>
          <GatewayControl
            label="Primary decision gateway"
            active={activeGateway}
            names={GATEWAY_NAMES}
            onSetFlag={onSetFlag}
          />
        </MwStack>
      </MwRow>
      <MwRow justify="between" gap={3}>
        <FilterControl
          label="Filter triage runs"
          value={filter}
          items={[
            ['all', `All (${total})`],
            ['vercel', `Tesk (${count('vercel')})`],
            ['cloudflare', `Marlo (${count('cloudflare')})`],
            ['fallback', `Timeouts (${count('fallback')})`],
          ]}
          onChange={setFilter}
        />
        <MwRow gap={2}>
          <MutedText>Y-scale</MutedText>
          <FilterControl label="Triage chart Y scale" value={scale} items={SCALE_ITEMS} onChange={setScale} />
        </MwRow>
      </MwRow>
      {runs.length === 0 ? (
        <OpsEmpty
          title="No matching triage runs"
          description="Completed post-merge risk evaluations appear here with primary vs. fallback latency."
        />
      ) : (
        <MwStackTraceChart
          kind="scatter"
          unit="ms"
          label="Post-merge triage latency per run with timeout threshold"
          data={latencyPoints(runs, SCALES[scale][1])}
          x="run"
          series={[
            { key: 'primary', label: 'Primary gateway', tone: 'success' },
            { key: 'fallback', label: 'Fallback rescue', tone: 'warning' },
          ]}
          referenceLines={[{ axis: 'y', value: TARGET_MS, label: 'SLO 1.2s', tone: 'destructive' }]}
          yDomain={SCALES[scale]}
        />
      )}
      <GatewayShareMeters
        teskShare={shareOfRuns(count('vercel'), total)}
        verified={verified}
        verifiedShare={shareOfRuns(verified, total)}
        total={total}
      />
      <TriageRunsTable
        runs={runs}
        expandedRunId={expandedRunId}
        onToggleExpand={id => setExpandedRunId(open => (open === id ? undefined : id))}
      />
    </OpsPanel>
  )
}
