import { useState } from 'react'
import { MwStackTraceChart } from '#design/charts/chart.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import type { OpsTelemetry } from '#modules/ops/telemetry.ts'
import { opsHosts } from '../console/ops-hosts.ts'
import type { OpsSectionProps } from '../console/ops-section-body.tsx'
import { FilterControl } from '../parts/filter-control.tsx'
import { FittingGrid } from '../parts/fitting-grid.tsx'
import { grouped } from '../parts/ops-numbers.ts'
import { OpsCard, OpsEmpty, OpsFigure } from '../parts/ops-panel.tsx'
import { ActivationFunnel } from './activation-funnel.tsx'
import { periodChange } from './period-change.ts'
import { TopReferrers } from './top-referrers.tsx'

const METRICS = [
  ['visitors', 'Visitors'],
  ['signups', 'Signups'],
] as const

/** How the service gains people. */
export function GrowthSection({ data }: Pick<OpsSectionProps, 'data'>) {
  const { growth } = data.telemetry
  const { windowDays } = growth // of these figures, also while those of another window load
  const visits = growth.marketing?.configured ? growth.marketing : undefined
  const [metric, setMetric] = useState<'visitors' | 'signups'>(visits ? 'visitors' : 'signups')
  const shown = visits && metric === 'visitors' ? visitorFigures(growth, visits) : signupFigures(growth)
  return (
    <MwStack gap={4}>
      <OpsCard>
        <MwRow justify="between" align="start" gap={3}>
          <OpsFigure
            caption={`${shown.caption} · last ${windowDays} days`}
            value={shown.value}
            explanation={shown.explanation}
          />
          {visits && <FilterControl label="Growth chart metric" value={metric} items={METRICS} onChange={setMetric} />}
        </MwRow>
        {shown.series.length === 0 ? (
          <OpsEmpty
            title={shown.emptyTitle}
            description="Daily cohorts appear here once traffic or account registrations arrive."
          />
        ) : (
          <MwStackTraceChart
            kind="area"
            label={shown.chartName}
            data={shown.series.map(({ day, ...counts }) => ({ day: day.slice(5), ...counts }))}
            x="day"
            series={[
              { key: 'current', label: 'This period', tone: 'accent' },
              { key: 'previous', label: 'Prior period', tone: 'neutral', dashed: true },
            ]}
          />
        )}
      </OpsCard>
      <FittingGrid tile="large">
        <ActivationFunnel funnel={growth.funnel} />
        <TopReferrers marketing={growth.marketing} surfaces={growth.surfaces} windowDays={windowDays} />
      </FittingGrid>
    </MwStack>
  )
}

type Growth = OpsTelemetry['growth']

const visitorFigures = ({ newAccounts }: Growth, visits: NonNullable<Growth['marketing']>) => ({
  caption: `Unique visitors on ${opsHosts.marketing}`,
  value: grouped(visits.visitors),
  explanation: `${periodChange(visits.visitors, visits.priorVisitors)} · ${grouped(visits.pageviews)} pageviews · ${grouped(newAccounts)} signups`,
  series: visits.series,
  chartName: 'Unique marketing visitors compared to previous period',
  emptyTitle: 'No visitor data yet',
})

const signupFigures = ({ newAccounts, priorAccounts, totalAccounts, activeSenders, series }: Growth) => ({
  caption: 'New accounts created',
  value: grouped(newAccounts),
  explanation: `${periodChange(newAccounts, priorAccounts)} · ${grouped(totalAccounts)} total accounts · ${grouped(activeSenders)} active senders`,
  series,
  chartName: 'New accounts compared to previous period',
  emptyTitle: 'No signup history yet',
})
