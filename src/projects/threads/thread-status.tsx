import * as stylex from '@stylexjs/stylex'
import { MwIcon } from '#design/icons/icon.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwStatusPillDot, MwStatusPillText, StatusPill } from '#design/indicators/status-pill.tsx'
import type { Thread } from '#modules/thread/data.ts'
import { useMinuteClock } from '#src/lib/time/clock.ts'
import { isStartingUp, setAsideLabel, sinceText, STARTING_UP, type StateLook, stateLook } from './thread-look.ts'

/** How a thread stands, and since when. */
export function ThreadStatus({ thread }: { readonly thread: Thread }) {
  const now = new Date(useMinuteClock())
  const { icon, tone, state } = stateLook(thread.state)
  const aside = setAsideLabel(thread, now)
  const word = aside ?? (isStartingUp(thread) ? STARTING_UP : state)
  const label = aside ?? `${word} ${sinceText(new Date(thread.updatedAt), now).replace('Since', 'since')}`
  return <ThreadStatePill icon={aside ? 'clock' : icon} tone={tone} state={word} label={label} />
}

export const ThreadStateMark = ({ state }: Pick<Thread, 'state'>) => <ThreadStatePill {...stateLook(state)} />

type ThreadStatePillProps = StateLook & {
  /** Says more than the word. */
  readonly label?: string
}

const ThreadStatePill = ({ icon, tone, state, label = state }: ThreadStatePillProps) => (
  <StatusPill role="status" aria-label={label} title={label}>
    <MwStatusPillDot tone={tone}>
      {icon === 'spinner' ? <Spinner size="small" /> : <MwIcon name={icon} size="small" />}
    </MwStatusPillDot>
    <MwStatusPillText className={word}>{state}</MwStatusPillText>
  </StatusPill>
)

const styles = stylex.create({
  // In the header of a narrow pane the title needs the room. The mark says the same.
  word: { display: { default: null, '@container panel-header (max-width: 42rem)': 'none' } },
})
const { className: word } = stylex.props(styles.word)
