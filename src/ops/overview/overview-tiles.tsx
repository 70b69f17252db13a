import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { Card } from '#design/card/card.tsx'
import { MwStackTraceSparkline } from '#design/charts/sparkline.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, MutedText, Text } from '#design/type/text.tsx'
import { driftState } from '../billing/billing-drift.ts'
import type { OpsData } from '../console/ops-data.ts'
import type { OpsSectionId } from '../console/ops-sections.ts'
import { chargeGapShare, decisionGateway } from '../flags/flag-readings.ts'
import { FittingGrid } from '../parts/fitting-grid.tsx'
import { grouped, signedPercent, sumOf } from '../parts/ops-numbers.ts'
import { TonedText } from '../parts/tones.tsx'
import { growthFigures } from './overview-figures.ts'

type TilesProps = { readonly data: OpsData; readonly onNavigate: (section: OpsSectionId) => void }

/** The service in four numbers, each of which leads to its section. */
export const OverviewTiles = (props: TilesProps) => (
  <FittingGrid tile="medium">
    <GrowthTile {...props} />
    <OpenErrorsTile {...props} />
    <TriageTile {...props} />
    <BillingDriftTile {...props} />
  </FittingGrid>
)

function GrowthTile({ data, onNavigate }: TilesProps) {
  const { trend, ...texts } = growthFigures(data.telemetry.growth)
  return (
    <Tile {...texts} onOpen={() => onNavigate('growth')}>
      {trend.length >= 2 && <MwStackTraceSparkline values={trend} label="Growth trend" tone="success" />}
    </Tile>
  )
}

function OpenErrorsTile({ data, onNavigate }: TilesProps) {
  const { openErrors, newRegressionCount } = data.overview
  const open = data.errors.filter(({ status }) => status === 'open')
  const events = sumOf(open.map(issue => issue.events))
  const users = sumOf(open.map(issue => issue.users))
  return (
    <Tile
      title="Open errors"
      caption="· 24h"
      value={String(openErrors)}
      footer={open.length > 0 ? `${grouped(events)} events · ${grouped(users)} people affected` : '0 unresolved events'}
      onOpen={() => onNavigate('health')}
    >
      {newRegressionCount > 0 ? (
        <TonedText tone="error">{newRegressionCount} new</TonedText>
      ) : (
        <TonedText tone="success">All clear</TonedText>
      )}
    </Tile>
  )
}

/** A sparkline has room for these. */
const SHOWN_RUNS = 12

function TriageTile({ data, onNavigate }: TilesProps) {
  const { p95Ms, timeoutRescues, items } = data.triage
  const isCloudflare = decisionGateway(data.flags) === 'cloudflare'
  const latencies = items.slice(0, SHOWN_RUNS).map(({ latencyMs }) => latencyMs)
  return (
    <Tile
      title="Triage p95"
      caption={isCloudflare ? '· Cloudflare Marlo' : '· Vercel Tesk'}
      value={p95Ms > 0 ? `${p95Ms} ms` : '—'}
      footer={timeoutRescues > 0 ? `${timeoutRescues} timeouts rescued` : `${items.length} recent runs · 0 timeouts`}
      onOpen={() => onNavigate('health')}
    >
      {latencies.length >= 2 && (
        <MwStackTraceSparkline values={latencies.toReversed()} label="Triage latency trend" tone="accent" />
      )}
    </Tile>
  )
}

function BillingDriftTile({ data, onNavigate }: TilesProps) {
  const { billingDrift, voiceServers } = data.telemetry
  const ceiling = chargeGapShare(data.flags)
  const last = billingDrift.at(-1)
  const state = driftState(last, ceiling)
  const [busiest] = voiceServers
  return (
    <Tile
      title="Billing drift"
      caption="· Charge-check"
      value={signedPercent(last?.driftPct)}
      footer={`±${ceiling}% ceiling${busiest ? ` · ${busiest.name} ${busiest.usedHours}h` : ''}`}
      onOpen={() => onNavigate('billing')}
    >
      {state === 'in-sync' ? (
        <TonedText tone="success">In sync</TonedText>
      ) : (
        <TonedText tone="warning">{state === 'over' ? 'Over ceiling' : state.problem}</TonedText>
      )}
    </Tile>
  )
}

type TileProps = {
  readonly title: string
  readonly caption: string
  readonly value: string
  readonly footer: string
  readonly onOpen: () => void
  readonly children: ReactNode
}

const Tile = ({ title, caption, value, footer, onOpen, children }: TileProps) => (
  <Card
    role="button"
    tabIndex={0}
    className={stylex.props(focusStyles.ring, styles.tile).className}
    onClick={onOpen}
    onKeyDown={event => event.key === 'Enter' && onOpen()}
  >
    <MwRow gap={1}>
      <Text variant="label">{title}</Text>
      <MutedText>{caption}</MutedText>
    </MwRow>
    <MwRow gap={3} justify="between">
      <Text variant="pageTitle" className={stylex.props(styles.value).className}>
        {value}
      </Text>
      {children}
    </MwRow>
    <Meta>{footer}</Meta>
  </Card>
)

const styles = stylex.create({
  tile: {
    backgroundColor: { default: null, ':hover': colorTokens.backgroundNeutralTintFaint },
    cursor: 'pointer',
    padding: spaceTokens.size4,
  },
  value: { fontVariantNumeric: 'tabular-nums' },
})
