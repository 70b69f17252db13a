import { MwStack } from '#design/layout/stacks.tsx'
import type { OpsSectionProps } from '../console/ops-section-body.tsx'
import { decisionGateway } from '../flags/flag-readings.ts'
import { HeartbeatAxis, HeartbeatRow, HeartbeatStrip } from '../heartbeats/heartbeat-strip.tsx'
import { OpsPanel } from '../parts/ops-panel.tsx'
import { ProductionErrorsPanel } from './production-errors-panel.tsx'
import { TriagePanel } from './triage-panel.tsx'

const TIMES = ['-24h', '-18h', '-12h', '-6h', 'Now']

type OpsHealthSectionProps = Pick<OpsSectionProps, 'data' | 'onResolveError' | 'onSetFlag'>

export const OpsHealthSection = ({ data, onResolveError, onSetFlag }: OpsHealthSectionProps) => (
  <MwStack gap={4}>
    <ProductionErrorsPanel
      errors={data.errors}
      hourlyErrorTotals={data.hourlyErrorTotals}
      onResolveError={onResolveError}
    />
    <TriagePanel triage={data.triage} activeGateway={decisionGateway(data.flags)} onSetFlag={onSetFlag} />
    <OpsPanel
      title="24-hour service heartbeat"
      subtitle="Synthetic probes aligned to the same 24h window across Workers, D1, voice, and auth"
      tag="48 intervals · 24h"
    >
      <HeartbeatStrip defaultReadout="Hover or focus any interval cell for probe detail">
        {data.telemetry.heartbeats.map(({ id, label, cells, summary }) => (
          <HeartbeatRow key={id} label={label} cells={cells} summary={summary} />
        ))}
        <HeartbeatAxis labels={TIMES} />
      </HeartbeatStrip>
    </OpsPanel>
  </MwStack>
)
