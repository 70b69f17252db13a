import { useId } from 'react'
import {
  GroupedList,
  MwGroupedListCell,
  MwGroupedListGroup,
  MwGroupedListGroupLabel,
  MwGroupedListRow,
} from '#design/grouped-list/grouped-list.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { Item, ItemText, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { Time } from '#design/type/time.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { historyActor, type Lookups } from '#modules/card/history-line.ts'
import type { Summary } from '#modules/memory/data.ts'
import { useToday } from '#src/lib/time/clock.ts'
import { formatWhen } from '#src/lib/time/format-when.ts'
import { memoryFillWord, memoryIndexLimit, sortMemoryEntries } from './memory-words.ts'

type MemoryIndexProps = {
  readonly entries: readonly Summary[]
  readonly lookups: Lookups
  readonly onOpen: (name: string) => void
}

/** What is remembered, as every thread reads it first. */
export function MemoryIndex({ entries, lookups, onOpen }: MemoryIndexProps) {
  const now = useToday()
  const id = useId()
  const sorted = sortMemoryEntries(entries)
  const fill = memoryFillWord(entries.length)
  return (
    <GroupedList columns={2} aria-label="Memory">
      <MwGroupedListGroup aria-labelledby={`${id}-index`}>
        <MwGroupedListGroupLabel id={`${id}-index`}>Read every thread</MwGroupedListGroupLabel>
        <MwGroupedListRow>
          <Item>
            <MwItemContent>
              <MwItemTitle>Index</MwItemTitle>
              <MwItemDescription wrap>
                {entries.length} of {memoryIndexLimit} entries. Every thread reads this first.
              </MwItemDescription>
            </MwItemContent>
          </Item>
          <MwGroupedListCell>{fill && <Badge variant="warning">{fill}</Badge>}</MwGroupedListCell>
          <UpdatedCell entry={sorted[0]} now={now} />
        </MwGroupedListRow>
      </MwGroupedListGroup>
      <MwGroupedListGroup aria-labelledby={`${id}-files`}>
        <MwGroupedListGroupLabel id={`${id}-files`} count={entries.length}>
          Memory files
        </MwGroupedListGroupLabel>
        {sorted.map(entry => (
          <MwGroupedListRow key={entry.id} interactive render={<ButtonRoot />} onClick={() => onOpen(entry.name)}>
            <Item>
              <ItemText title={entry.name}>{entry.description}</ItemText>
            </Item>
            <MwGroupedListCell hideWhenNarrow>{authorOf(entry, lookups)}</MwGroupedListCell>
            <UpdatedCell entry={entry} now={now} />
          </MwGroupedListRow>
        ))}
      </MwGroupedListGroup>
    </GroupedList>
  )
}

export const authorOf = ({ writtenBy, writtenVia }: Summary, lookups: Lookups): string =>
  historyActor({ by: writtenBy, via: writtenVia }, lookups)

function UpdatedCell({ entry, now }: { readonly entry: Summary | undefined; readonly now: Date }) {
  if (!entry) return <MwGroupedListCell />
  const { label, full, dateTime } = formatWhen(entry.updatedAt, now)
  return (
    <MwGroupedListCell>
      <Time dateTime={dateTime} title={full}>
        Updated {label}
      </Time>
    </MwGroupedListCell>
  )
}
