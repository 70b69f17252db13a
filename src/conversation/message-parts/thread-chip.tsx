import * as stylex from '@stylexjs/stylex'
import { MwMessageThread, MwMessageThreadLatest, MwMessageThreadSummary } from '#design/message/thread-link.tsx'
import { dimensionTokens, motionTokens } from '#design/tokens/tokens.stylex.ts'
import { useClock } from '#src/lib/time/clock.ts'
import { formatClockTime, formatDayLabel, isSameDay } from '#src/lib/time/format-time.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import { previewText } from '#src/lib/markdown/plain-text.ts'
import type { StartedThread } from '../message-row/row-message.ts'

type ThreadChipProps = {
  readonly thread: Pick<StartedThread, 'name' | 'unread' | 'archived' | 'last_at' | 'latest'>
  /** It was started while the place was open. */
  readonly arrived?: boolean
  readonly onOpen?: () => void
}

/** Leads from a message to the thread that began with it. */
export function ThreadChip({ thread, arrived = false, onOpen }: ThreadChipProps) {
  const { name, unread, archived, last_at: lastAt, latest } = thread
  const at = latest?.at ?? lastAt
  const time = useClock(() => (at === undefined ? '' : dayOf(at)))
  const meta = [archived && 'Archived', !latest && time].filter(Boolean).join(' · ')
  return (
    <MwMessageThread
      variant="outline"
      onClick={onOpen}
      className={stylex.props(styles.chip, arrived && styles.arriving).className}
    >
      <MwMessageThreadSummary unread={unread} meta={meta}>
        {name}
      </MwMessageThreadSummary>
      {latest && (
        <MwMessageThreadLatest
          media={<MemberAvatar member={latest.author} size="extraSmall" />}
          author={latest.author.name}
          time={time}
        >
          {previewText(latest.text)}
        </MwMessageThreadLatest>
      )}
    </MwMessageThread>
  )
}

const dayOf = (at: number) => (isSameDay(at, Date.now()) ? formatClockTime(at) : formatDayLabel(at))

const slideDown = stylex.keyframes({ from: { opacity: 0, translate: `0 calc(${motionTokens.offsetRise} * -1)` } })

const styles = stylex.create({
  chip: { maxWidth: `min(100%, ${dimensionTokens.widthThreadPreview})` },
  arriving: {
    animationDuration: motionTokens.durationStandard,
    animationName: slideDown,
    animationTimingFunction: motionTokens.easingStandard,
  },
})
