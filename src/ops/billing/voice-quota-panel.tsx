import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { Card } from '#design/card/card.tsx'
import { MwStackTraceChart } from '#design/charts/chart.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import type { OpsTelemetry } from '#modules/ops/telemetry.ts'
import type { OpsTarget } from '../console/ops-values.ts'
import { FittingGrid } from '../parts/fitting-grid.tsx'
import { OpsMeter } from '../parts/ops-meter.tsx'
import { shareOf } from '../parts/ops-numbers.ts'
import { OpsEmpty } from '../parts/ops-panel.tsx'
import { FlagPanel } from './flag-panel.tsx'
import { serverBars } from './server-bars.ts'

const SHOWN_CARDS = 3

type VoiceServer = OpsTelemetry['voiceServers'][number]

type VoiceQuotaPanelProps = {
  /** Highest use first. */
  readonly servers: readonly VoiceServer[]
  /** That of servers without one of their own. */
  readonly defaultCap: number
  readonly control: ReactNode
  readonly onInspect: (target: OpsTarget) => void
}

export function VoiceQuotaPanel({ servers, defaultCap, control, onInspect }: VoiceQuotaPanelProps) {
  const [busiest] = servers
  return (
    <FlagPanel
      title="Monthly free voice quota"
      subtitle="Live monthly voice usage from PresenceRoom compared to active cap overrides"
      tag="Cloudflare SFU · voice-cap-hours"
      caption="Highest active server · current cycle"
      value={`${(busiest?.usedHours ?? 0).toFixed(1)}h`}
      explanation={
        busiest
          ? `${busiest.name} · ${shareOf(busiest.usedHours, busiest.capHours)}% of ${busiest.capHours}h cap`
          : 'No voice hours accrued this cycle.'
      }
      controlCaption="Default free cap · voice-cap-hours"
      control={control}
    >
      {servers.length === 0 ? (
        <OpsEmpty
          title="No server voice usage yet"
          description="Servers with active monthly voice rooms appear here once sessions accrue."
        />
      ) : (
        <>
          <VoiceChart servers={servers} defaultCap={defaultCap} />
          <FittingGrid tile="medium">
            {servers.slice(0, SHOWN_CARDS).map(server => (
              <VoiceServerCard key={server.serverId} server={server} onInspect={onInspect} />
            ))}
          </FittingGrid>
        </>
      )}
    </FlagPanel>
  )
}

function VoiceChart({ servers, defaultCap }: Pick<VoiceQuotaPanelProps, 'servers' | 'defaultCap'>) {
  const bars = serverBars(servers)
  return (
    <MwStackTraceChart
      kind="bar"
      size="small"
      unit="hours"
      label="Monthly voice hours per server against default cap"
      data={bars}
      x="name"
      series={[{ key: 'hours', label: 'Voice hours', tone: 'accent' }]}
      referenceLines={[{ axis: 'y', value: defaultCap, label: `${defaultCap}h cap`, tone: 'warning' }]}
      yDomain={[0, Math.max(defaultCap + 10, 60, ...bars.map(({ hours }) => hours + 5))]}
    />
  )
}

type VoiceServerCardProps = Pick<VoiceQuotaPanelProps, 'onInspect'> & { readonly server: VoiceServer }

function VoiceServerCard({ server, onInspect }: VoiceServerCardProps) {
  const { serverId, name, usedHours, capHours, over, near } = server
  const share = Math.min(100, shareOf(usedHours, capHours))
  return (
    <Card className={stylex.props(styles.card).className}>
      <MwRow justify="between" gap={2}>
        <Text variant="label">{name}</Text>
        {over ? (
          <Badge variant="destructive">Over cap</Badge>
        ) : near ? (
          <Badge variant="outline">Near cap</Badge>
        ) : (
          <Badge>Healthy</Badge>
        )}
      </MwRow>
      <OpsMeter
        label={`${usedHours.toFixed(1)}h used`}
        value={share}
        text={`${capHours}h cap`}
        tone={over ? 'destructive' : near ? 'warning' : undefined}
      />
      <MwRow>
        <QuietButton onClick={() => onInspect({ kind: 'server', id: serverId })}>Inspect server →</QuietButton>
      </MwRow>
    </Card>
  )
}

const styles = stylex.create({ card: { gap: spaceTokens.size3, padding: spaceTokens.size3 } })
