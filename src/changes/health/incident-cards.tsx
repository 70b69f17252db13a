import { SmallButton } from '#design/button/button.tsx'
import { Card } from '#design/card/card.tsx'
import { Badge, SmallBadge } from '#design/indicators/badge.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { Caption, MutedText, Text } from '#design/type/text.tsx'
import { shortAge } from '../trail/trail-ages.ts'
import { MOST_INCIDENTS, type OpenIncident } from './main-health.ts'

type IncidentCardsProps = {
  readonly incidents: readonly OpenIncident[]
  readonly now: number
  readonly onResolve?: ((id: string) => void) | undefined
}

export const IncidentCards = ({ incidents, now, onResolve }: IncidentCardsProps) => (
  <MwStack as="section" gap={3}>
    <MwStack gap={1}>
      <MwHeading>Open incidents</MwHeading>
      <Caption>Deduplicated by fingerprint · auto-resolves after 2 green runs</Caption>
    </MwStack>
    {incidents.map(incident => (
      <IncidentCard
        key={incident.id}
        incident={incident}
        now={now}
        onResolve={onResolve && (() => onResolve(incident.id))}
      />
    ))}
    {incidents.length >= MOST_INCIDENTS && (
      <MutedText>There may be more: others follow once these are resolved.</MutedText>
    )}
  </MwStack>
)

type IncidentCardProps = {
  readonly incident: OpenIncident
  readonly now: number
  readonly onResolve?: (() => void) | undefined
}

function IncidentCard({ incident, now, onResolve }: IncidentCardProps) {
  const { source, severity, title, summary, occurrences, route, statusCode, claimedBy, lastSeenAt } = incident
  const isGrave = severity === 'critical' || severity === 'high'
  const facts = [
    route,
    statusCode !== undefined && `HTTP ${statusCode}`,
    claimedBy ? `Claimed by ${claimedBy}` : 'Unclaimed',
    `Last seen ${shortAge(lastSeenAt, now)} ago`,
  ]
  return (
    <Card padding="small">
      <MwStack gap={2}>
        <MwRow gap={2} align="start" justify="between" wrap={false}>
          <MwRow gap={2}>
            <SmallBadge variant={isGrave ? 'destructive' : 'warning'}>{source}</SmallBadge>
            <Text variant="itemTitle">{title}</Text>
            <Badge variant="outline">{occurrences}×</Badge>
          </MwRow>
          {onResolve && (
            <SmallButton onClick={onResolve} data-agent-confirm={`Marks the incident “${title}” resolved`}>
              Mark resolved
            </SmallButton>
          )}
        </MwRow>
        <Text as="p">{summary}</Text>
        <Caption>{facts.filter(Boolean).join(' · ')}</Caption>
      </MwStack>
    </Card>
  )
}
