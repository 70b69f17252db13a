import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwTicketPriority } from '#design/ticket/ticket-marks.tsx'
import { MwTicketKey, MwTicketLabel } from '#design/ticket/ticket.tsx'
import { Text } from '#design/type/text.tsx'
import type { Card } from '#modules/card/data.ts'
import { formatDueDate } from '#modules/card/due-date.ts'
import { cardPriorityLabels } from '#modules/card/labels.ts'
import { cardOwnerLook, type CardSurroundings } from '../card/card-surroundings.ts'

/** What stands before a card's title. */
export const CardKeys = ({ card: { key, external, priority } }: { readonly card: Card }) => (
  <>
    <MwTicketKey>{key || 'Adding…'}</MwTicketKey>
    {external && <SmallBadge>{external.key}</SmallBadge>}
    {priority !== 'none' && <MwTicketPriority priority={priority} aria-label={cardPriorityLabels[priority]} />}
  </>
)

type CardFactsProps = {
  readonly card: Card
  readonly surroundings: Pick<CardSurroundings, 'people' | 'whoIs' | 'threadTitle'>
}

/** When it is due, whose it is, who works on it. */
export function CardFacts({ card, surroundings }: CardFactsProps) {
  const { dueAt, threadIds, tags } = card
  const owner = cardOwnerLook(card, surroundings)
  if (!dueAt && !owner && threadIds.length + tags.length === 0) return null
  return (
    <MwRow as="span" gap={2}>
      {dueAt && <Fact icon="calendar">{formatDueDate(dueAt)}</Fact>}
      {owner && <Fact icon={owner.kind === 'bot' ? 'bot' : 'person'}>{owner.name}</Fact>}
      {threadIds.map(id => (
        <Fact key={id} icon="message">
          {surroundings.threadTitle(id) ?? 'A thread'}
        </Fact>
      ))}
      {tags.map(tag => (
        <MwTicketLabel key={tag} size="small">
          {tag}
        </MwTicketLabel>
      ))}
    </MwRow>
  )
}

const Fact = ({ icon, children }: { readonly icon: IconName; readonly children: string }) => (
  <MwRow as="span" gap={1} wrap={false}>
    <MwIcon name={icon} size="small" />
    <Text variant="metadata">{children}</Text>
  </MwRow>
)
