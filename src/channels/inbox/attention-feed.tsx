import { useState } from 'react'
import { LinkButton } from '#design/button/link-button.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import type { Item } from '#modules/inbox/data.ts'
import { inboxRecords } from '#modules/inbox/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useToday } from '#src/lib/time/clock.ts'
import { useInboxOpenCount } from '#src/places/unread/use-inbox-signal.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { AttentionList } from './attention-list.tsx'

const SHOWN = { state: 'open', limit: 50 } as const

type FeedProps = { readonly onOpen: (item: Item) => void; readonly timeZone?: string }

/** The person's own list of what needs them. */
export function AttentionFeed({ onOpen, timeZone }: FeedProps) {
  const { data, error, refresh } = useNativeView(inboxRecords, 'mine', SHOWN)
  const { clear, clearAll } = useRecords(inboxRecords).commands
  const total = useInboxOpenCount()
  const now = useToday()
  /** They go at once, so that the next one is there for the next press. Something new may come back under its key. */
  const [cleared, setCleared] = useState<readonly Item[]>([])
  const clearOne = async (item: Item) => {
    setCleared(others => [...others, item])
    const isDone = await toastFailure(settleCommand(clear({ key: item.key })), 'Couldn’t clear this.')
    if (!isDone) setCleared(others => others.filter(other => other !== item))
  }
  if (data) {
    const items = data.items.filter(({ key, at }) => !cleared.some(one => one.key === key && one.at === at))
    return (
      <AttentionList
        items={items}
        total={total && total - (data.items.length - items.length)}
        now={now}
        timeZone={timeZone}
        onOpen={onOpen}
        onClear={clearOne}
        // Kept for later, it would clear what nobody has seen by then.
        onClearAll={() => toastFailure(settleCommand(clearAll({}, { direct: true })), 'Couldn’t clear these.')}
      />
    )
  }
  if (error) {
    return (
      <Text as="p" role="status">
        Couldn’t load what needs you <LinkButton onClick={() => void refresh()}>Try again</LinkButton>
      </Text>
    )
  }
  return (
    <MwStack gap={3} role="status" aria-label="Loading what needs you">
      {[0, 1, 2].map(row => (
        <Skeleton key={row} length="long" />
      ))}
    </MwStack>
  )
}
