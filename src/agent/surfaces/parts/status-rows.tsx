import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { spinning } from '#design/styles/motion-styles.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { toneClass } from './tones.ts'

type Tone = Parameters<typeof toneClass>[0]
type Status = {
  readonly label: string
  readonly icon: IconName
  readonly color: Tone
  /** Of the label; muted unless something is wrong. */
  readonly tone?: Tone
  /** Stands still for people who want less motion. */
  readonly isCalm?: boolean
}

const failed = { icon: 'xCircle', color: 'destructive', tone: 'destructive' } as const
const fine = { icon: 'checkCircle', color: 'success' } as const
const busy = { icon: 'spinner', color: 'neutral' } as const

export const serviceStatuses: Readonly<Record<string, Status>> = {
  operational: { ...fine, label: 'Operational' },
  degraded: { label: 'Degraded', icon: 'warning', color: 'warning', tone: 'warning' },
  down: { ...failed, label: 'Down' },
  checking: { label: 'Checking', icon: 'spinner', color: 'accent', isCalm: true },
  unknown: { label: 'Unknown', icon: 'circleDashed', color: 'neutral' },
}
export const goalResults: Readonly<Record<string, Status>> = {
  passed: { ...fine, label: 'Passed' },
  failed: { ...failed, label: 'Failed' },
  running: { ...busy, label: 'Checking' },
  unchecked: { label: 'Not checked', icon: 'circleDashed', color: 'warning', tone: 'warning' },
}
export const stepStates: Readonly<Record<string, Status>> = {
  done: { ...fine, label: 'Done' },
  working: { ...busy, label: 'Working' },
  waiting: { label: 'Needs you', icon: 'alert', color: 'warning', tone: 'warning' },
  queued: { label: 'Queued', icon: 'circleDashed', color: 'neutral' },
}

type ListProps = {
  readonly label: string | undefined
  readonly ordered?: boolean
  readonly children: ReactNode
}

/** Things with their states, in columns. */
export const StatusRows = ({ label, ordered = false, children }: ListProps) => {
  const List = ordered ? 'ol' : 'ul'
  return (
    <List aria-label={label} {...stylex.props(styles.list)}>
      {children}
    </List>
  )
}

type RowProps = {
  readonly statuses: Readonly<Record<string, Status>>
  readonly status: string | undefined
  /** In place of the usual word. */
  readonly statusLabel: string | undefined
  readonly attribute: 'data-status' | 'data-result' | 'data-state'
  readonly isCurrent?: boolean
  readonly isMuted?: boolean
  readonly children: ReactNode
}

/** A state that nobody knows shows neither a mark nor a word of its own. */
export function StatusRow(props: RowProps) {
  const { statuses, status = '', statusLabel, attribute, isCurrent = false, isMuted = false, children } = props
  const known = Object.hasOwn(statuses, status) ? statuses[status] : undefined
  return (
    <li {...{ [attribute]: status }} aria-current={isCurrent ? 'step' : undefined} {...stylex.props(styles.row)}>
      <span {...stylex.props(styles.mark)}>{known && <Mark status={known} />}</span>
      <div className={`${content} ${isMuted ? toneClass('neutral') : ''}`}>{children}</div>
      <Text variant="metadata" className={`${word} ${toneClass(known?.tone ?? 'neutral')}`}>
        {statusLabel ?? known?.label}
      </Text>
    </li>
  )
}

function Mark({ status: { icon, color, isCalm = false } }: { readonly status: Status }) {
  const isTurning = icon === 'spinner'
  const { className: motion = '' } = stylex.props(isTurning && spinning, isCalm && styles.calm)
  const weight = isTurning || icon === 'circleDashed' ? 'regular' : 'fill'
  return <MwIcon name={icon} weight={weight} className={`${toneClass(color)} ${motion}`} />
}

const styles = stylex.create({
  list: {
    columnGap: spaceTokens.size2,
    display: 'grid',
    gridTemplateColumns: 'auto minmax(0, 1fr) auto',
    listStyle: 'none',
    margin: 0,
    padding: 0,
    rowGap: spaceTokens.size2,
  },
  row: { alignItems: 'start', display: 'grid', gridColumn: '1 / -1', gridTemplateColumns: 'subgrid' },
  mark: { alignItems: 'center', display: 'flex', height: '1lh' },
  content: { display: 'grid', minWidth: 0 },
  word: { textAlign: 'end' },
  calm: {
    animationPlayState: {
      default: 'running',
      '@media (prefers-reduced-motion: reduce)': 'paused',
      ':is(.reduce-motion *)': 'paused',
    },
  },
})
const { className: content } = stylex.props(styles.content)
const { className: word } = stylex.props(styles.word)
