import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { Item, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { textEmphasis } from '#design/type/text-styles.ts'
import { Caption } from '#design/type/text.tsx'
import { useClock } from '#src/lib/time/clock.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { formatRelativeTime } from '#src/lib/time/format-time.ts'
import { MarkIcon } from '#src/places/marks/mark-icon.tsx'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import { PanelHeading } from './panel-popover.tsx'

/** Later rows come in together with this one. */
const LAST_STEP = 7

export type ThreadRow = {
  readonly id: string
  readonly name: string
  readonly mark?: PlaceMark
  readonly unread: boolean
  readonly archived: boolean
  /** How many messages it has. */
  readonly count: number
  /** When something last happened in it, in epoch milliseconds. */
  readonly at: number
  /** Who wrote the message that it began with. */
  readonly starter?: string
}

type ThreadsPanelProps = {
  /** Nothing while they load. */
  readonly threads: readonly ThreadRow[] | undefined
  readonly loadFailed?: ComponentProps<typeof LoadFailed>
  readonly onOpen: (threadId: string) => void
}

/** A channel's threads. */
export const ThreadsPanel = ({ threads, loadFailed, onOpen }: ThreadsPanelProps) => (
  <MwStack padding={3}>
    <PanelHeading icon="thread">Threads</PanelHeading>
    {threads && <Threads threads={threads} onOpen={onOpen} />}
    {!threads && (loadFailed ? <LoadFailed {...loadFailed} /> : <Waiting />)}
  </MwStack>
)

function Threads({ threads, onOpen }: ThreadsPanelProps & { readonly threads: readonly ThreadRow[] }) {
  if (threads.length === 0) {
    return (
      <EmptyState
        icon="thread"
        title="No threads yet"
        description="Hover a message and press the thread button to start one."
      />
    )
  }
  const firstArchived = threads.findIndex(({ archived }) => archived)
  return threads.map((thread, index) => (
    <div key={thread.id}>
      {index === firstArchived && <Caption as="h3">Archived</Caption>}
      <Thread thread={thread} steps={Math.min(index, LAST_STEP)} onOpen={() => onOpen(thread.id)} />
    </div>
  ))
}

type ThreadProps = { readonly thread: ThreadRow; readonly steps: number; readonly onOpen: () => void }

const Thread = ({ thread, steps, onOpen }: ThreadProps) => (
  <Item
    interactive
    render={<ButtonRoot onClick={onOpen} />}
    {...stylex.props(styles.row, entrances.rise, afterSteps(steps))}
  >
    <MwItemMedia>
      <MarkIcon mark={thread.mark} fallback="thread" />
    </MwItemMedia>
    <MwItemContent>
      <MwItemTitle {...stylex.props(thread.unread && textEmphasis, thread.archived && styles.archived)}>
        {thread.name}
        {thread.unread && <UnreadDot />}
      </MwItemTitle>
      <MwItemDescription>{useClock(() => threadFacts(thread))}</MwItemDescription>
    </MwItemContent>
  </Item>
)

function threadFacts({ count, at, starter }: ThreadRow): string {
  const messages = count === 1 ? '1 message' : `${count} messages`
  return [messages, formatRelativeTime(at), ...(starter ? [`started from ${starter}'s message`] : [])].join(' · ')
}

const Waiting = () =>
  [0, 1, 2].map(row => (
    <MwStack key={row} gap={1} padding={2}>
      <Skeleton style={{ width: '40%' }} />
      <Skeleton style={{ width: '60%' }} />
    </MwStack>
  ))

const styles = stylex.create({
  row: { textAlign: 'start', width: '100%' },
  archived: { color: colorTokens.textMuted },
})
