import {
  MwTimelineDescription,
  MwTimelineItem,
  MwTimelineTime,
  MwTimelineTitle,
  Timeline,
} from '#design/timeline/timeline.tsx'
import type { Card } from '#modules/card/data.ts'
import { historyLine, type Lookups } from '#modules/card/history-line.ts'
import { cardRecords } from '#modules/card/records.ts'
import { useToday } from '#src/lib/time/clock.ts'
import { formatWhen } from '#src/lib/time/format-when.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'

/** What happened to a card, oldest first. Comments have a place of their own. */
export function CardHistory({ card, lookups }: { readonly card: Card; readonly lookups: Lookups }) {
  const { collections } = useRecords(cardRecords)
  const { data } = useRows(collections.Change, { projectId: card.projectId, cardId: card.id })
  const now = useToday()
  const changes = data.filter(({ kind }) => kind !== 'commented').sort((a, b) => a.at.localeCompare(b.at))
  return (
    <Timeline>
      {changes.map(change => {
        const { title, detail } = historyLine(change, lookups)
        const { label, ...when } = formatWhen(change.at, now)
        return (
          <MwTimelineItem key={change.id}>
            <MwTimelineTitle>{title}</MwTimelineTitle>
            <MwTimelineTime {...when}>{label}</MwTimelineTime>
            {detail && <MwTimelineDescription>{detail}</MwTimelineDescription>}
          </MwTimelineItem>
        )
      })}
    </Timeline>
  )
}
