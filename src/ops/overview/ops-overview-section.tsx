import { LinkButton } from '#design/button/link-button.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import type { OpsSectionProps } from '../console/ops-section-body.tsx'
import { flagSummaryText } from '../flags/flag-texts.ts'
import { HeartbeatRow, HeartbeatStrip } from '../heartbeats/heartbeat-strip.tsx'
import { OpsPanel } from '../parts/ops-panel.tsx'
import { NeedsAttentionList, type OpsAttentionItem } from './needs-attention-list.tsx'
import { OverviewTiles } from './overview-tiles.tsx'

const SECTIONS = { error: 'health', triage: 'health', flag: 'flags', server: 'servers', user: 'users' } as const

type OpsOverviewSectionProps = Pick<OpsSectionProps, 'data' | 'onNavigate' | 'onInspect'>

export function OpsOverviewSection({ data, onNavigate, onInspect }: OpsOverviewSectionProps) {
  const open = ({ targetKind, targetId }: OpsAttentionItem) => {
    onNavigate(SECTIONS[targetKind])
    if (targetKind === 'server' || targetKind === 'user') onInspect({ kind: targetKind, id: targetId })
  }
  return (
    <MwStack gap={4}>
      <OverviewTiles data={data} onNavigate={onNavigate} />
      <NeedsAttentionList items={data.overview.attention} onSelect={open} />
      <OpsPanel
        title="24-hour service health"
        subtitle="Workers, D1, voice, and auth probes"
        action={<LinkButton onClick={() => onNavigate('health')}>Open Errors & Health →</LinkButton>}
      >
        <HeartbeatStrip defaultReadout="Hover an interval to inspect 24h probe health">
          {data.telemetry.heartbeats.map(({ id, label, cells, summary }) => (
            <HeartbeatRow key={id} label={label} cells={cells} summary={summary} />
          ))}
        </HeartbeatStrip>
      </OpsPanel>
      <OpsPanel
        title="Runtime flags"
        subtitle="Active operational values in production"
        action={<LinkButton onClick={() => onNavigate('flags')}>Manage all flags →</LinkButton>}
      >
        <MwStack as="ul" gap={3} padding={0}>
          {data.flags.map(flag => (
            <MwRow as="li" key={flag.key} justify="between" gap={3}>
              <MwStack gap={0}>
                <Text variant="code">{flag.key}</Text>
                <MutedText>{flag.description}</MutedText>
              </MwStack>
              <Text variant="code">{flagSummaryText(flag)}</Text>
            </MwRow>
          ))}
        </MwStack>
      </OpsPanel>
    </MwStack>
  )
}
