import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { colorTokens, iconSizeTokens, opacityTokens } from '../tokens/tokens.stylex.ts'

type Mark = { readonly label: string; readonly color: keyof typeof colors; readonly drawing: ReactNode }

const ring = <circle cx="12" cy="12" r="9" />
const ringed = (path: string) => (
  <>
    {ring}
    <path d={path} />
  </>
)
const filled = (path: string) => (
  <>
    {ring}
    <path d={path} fill="currentColor" stroke="none" />
  </>
)

const statuses = {
  queued: {
    label: 'Queued',
    color: 'muted',
    drawing: <circle cx="12" cy="12" r="9" strokeDasharray="3.2 3.9" />,
  },
  'in-progress': { label: 'In progress', color: 'warning', drawing: filled('M12 7a5 5 0 0 1 0 10z') },
  'for-review': { label: 'For review', color: 'information', drawing: filled('M12 7a5 5 0 1 1-5 5h5z') },
  done: { label: 'Done', color: 'success', drawing: ringed('m8.5 12.5 2.5 2.5 4.5-5.5') },
  canceled: { label: 'Canceled', color: 'muted', drawing: ringed('m9 9 6 6m0-6-6 6') },
  blocked: { label: 'Blocked', color: 'destructive', drawing: ringed('M8 12h8') },
  none: { label: 'No status', color: 'muted', drawing: ring },
} as const satisfies Record<string, Mark>
export type TicketStatus = keyof typeof statuses

const bars = (lit: number) =>
  [6, 11, 16].map((height, index) => (
    <rect
      key={height}
      x={4 + 6 * index}
      y={20 - height}
      width="4"
      height={height}
      rx="1"
      fill="currentColor"
      stroke="none"
      {...(index < lit ? {} : unlit)}
    />
  ))

const styles = stylex.create({
  mark: { flexShrink: 0, height: iconSizeTokens.sizeWidthMedium, width: iconSizeTokens.sizeWidthMedium },
  unlit: { opacity: opacityTokens.contentDisabled },
})
const unlit = stylex.props(styles.unlit)

const priorities = {
  none: {
    label: 'No priority',
    color: 'muted',
    drawing: [6, 12, 18].map(x => <circle key={x} cx={x} cy="12" r="1" fill="currentColor" stroke="none" />),
  },
  low: { label: 'Low', color: 'muted', drawing: bars(1) },
  medium: { label: 'Medium', color: 'muted', drawing: bars(2) },
  high: { label: 'High', color: 'muted', drawing: bars(3) },
  urgent: {
    label: 'Urgent',
    color: 'warning',
    drawing: (
      <>
        <rect x="3" y="3" width="18" height="18" rx="2" />
        <path d="M12 8v4m0 4h.01" />
      </>
    ),
  },
} as const satisfies Record<string, Mark>
export type TicketPriority = keyof typeof priorities

const colors = stylex.create({
  muted: { color: colorTokens.textMuted },
  warning: { color: colorTokens.textWarning },
  information: { color: colorTokens.textInformation },
  success: { color: colorTokens.textSuccess },
  destructive: { color: colorTokens.textDestructive },
})

export const MwTicketStatus = ({ status, ...rest }: ComponentProps<'svg'> & { readonly status: TicketStatus }) =>
  markOf(statuses, status, rest)

export const MwTicketPriority = (props: ComponentProps<'svg'> & { readonly priority: TicketPriority }) => {
  const { priority, ...rest } = props
  return markOf(priorities, priority, rest)
}

/** Bots send these names too, so one may be unknown. */
function markOf(
  marks: Readonly<Record<string, Mark>> & { readonly none: Mark },
  name: string,
  props: ComponentProps<'svg'>,
) {
  const { label, color, drawing } = (Object.hasOwn(marks, name) ? marks[name] : undefined) ?? marks.none
  const { className: own } = stylex.props(styles.mark, colors[color])
  return (
    <svg
      role="img"
      aria-label={label}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth="2"
      strokeLinecap="round"
      strokeLinejoin="round"
      {...props}
      className={joinClassNames(own, props.className)}
    >
      {drawing}
    </svg>
  )
}
