import { SmallButton } from '#design/button/button.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import { counted } from '#src/lib/counted.ts'
import type { OpsData } from '../console/ops-data.ts'
import { OpsPanel } from '../parts/ops-panel.tsx'
import { ToneDot } from '../parts/tones.tsx'

export type OpsAttentionItem = OpsData['overview']['attention'][number]

type NeedsAttentionListProps = {
  readonly items: readonly OpsAttentionItem[]
  readonly onSelect: (item: OpsAttentionItem) => void
}

export const NeedsAttentionList = ({ items, onSelect }: NeedsAttentionListProps) => (
  <OpsPanel
    title="Needs attention"
    subtitle="Live regressions, customer quota risks, and rate-limit events across production"
    action={<MutedText>{items.length > 0 ? counted(items.length, 'active item') : 'All clear'}</MutedText>}
  >
    {items.length === 0 ? (
      <MutedText>Everything in production is quiet.</MutedText>
    ) : (
      <MwStack as="ul" gap={2} padding={0}>
        {items.map(item => (
          <MwRow as="li" key={item.id} gap={3} wrap={false}>
            <ToneDot tone={item.severity} />
            <MwStack gap={0} grow>
              <Text variant="label">{item.title}</Text>
              <MutedText>{item.detail}</MutedText>
            </MwStack>
            <SmallButton aria-label={`Inspect ${item.title}`} onClick={() => onSelect(item)}>
              Inspect
            </SmallButton>
          </MwRow>
        ))}
      </MwStack>
    )}
  </OpsPanel>
)
