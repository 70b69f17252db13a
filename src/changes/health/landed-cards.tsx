import * as stylex from '@stylexjs/stylex'
import { Card, MwCardTrigger } from '#design/card/card.tsx'
import { MwDiffStat } from '#design/code/diff.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { Caption, Meta, MutedText, Text } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import { counted } from '#src/lib/counted.ts'
import { commitLinks, shortSha } from '../record/commit-links.ts'
import { shortAge } from '../trail/trail-ages.ts'
import type { TrailEntry } from '../trail/trail-entry.ts'

type LandedCardsProps = {
  readonly entries: readonly TrailEntry[]
  readonly now: number
  readonly projectCount: number
  /** All that landed is known, so that an empty list means that nothing did. */
  readonly isComplete: boolean
  readonly onOpenChange: (id: string) => void
}

export const LandedCards = ({ entries, now, projectCount, isComplete, onOpenChange }: LandedCardsProps) => (
  <MwStack as="section" gap={3}>
    <MwStack gap={1}>
      <MwHeading>Landed changes</MwHeading>
      {entries.length > 0 && <Caption>Select a change to open its guided trail</Caption>}
    </MwStack>
    {entries.map(entry => (
      <LandedCard key={entry.id} entry={entry} now={now} onOpen={() => onOpenChange(entry.id)} />
    ))}
    {entries.length === 0 && isComplete && (
      <EmptyState
        icon="commit"
        title="No landed changes yet"
        description={`When commits land on main across ${counted(projectCount, 'project')}, their check status and guided trails appear here.`}
      />
    )}
  </MwStack>
)

type LandedCardProps = { readonly entry: TrailEntry; readonly now: number; readonly onOpen: () => void }

function LandedCard({ entry, now, onOpen }: LandedCardProps) {
  const { record, projectName, summary, additions, deletions, incidentHolder, incidentSummary, failedChecks } = entry
  const { pullRequest } = commitLinks(record.url, record.revision)
  const facts = [
    'Landed on main',
    pullRequest && `via ${pullRequest.label}`,
    record.revision && shortSha(record.revision),
    `By ${entry.authorName}`,
  ]
  return (
    <Card padding="small">
      <MwStack gap={2}>
        <MwRow gap={2} align="start" justify="between" wrap={false}>
          <MwRow gap={2}>
            <Badge variant="outline">{projectName}</Badge>
            <MutedText>{record.key}</MutedText>
            <MwCardTrigger onClick={onOpen} {...stylex.props(typography.itemTitle, styles.title)}>
              {record.title}
            </MwCardTrigger>
          </MwRow>
          <MwRow gap={2} wrap={false} {...stylex.props(styles.end)}>
            {additions + deletions > 0 && <MwDiffStat additions={additions} deletions={deletions} />}
            <Meta aria-hidden="true">Open trail →</Meta>
          </MwRow>
        </MwRow>
        <Text as="p">{summary}</Text>
        {incidentSummary && (
          <Text as="p" {...stylex.props(styles.warning)}>
            {incidentHolder ? `${incidentHolder}: ${incidentSummary}` : incidentSummary}
          </Text>
        )}
        <Caption>
          {facts.filter(Boolean).join(' · ')} · {shortAge(record.at, now)} ago
          {failedChecks > 0 && <span {...stylex.props(styles.danger)}> · {counted(failedChecks, 'failed check')}</span>}
        </Caption>
      </MwStack>
    </Card>
  )
}

const styles = stylex.create({
  title: { textAlign: 'start' },
  end: { flexShrink: 0 },
  warning: { color: colorTokens.textWarning },
  danger: { color: colorTokens.textDestructive },
})
