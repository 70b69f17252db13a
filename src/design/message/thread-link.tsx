import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { ButtonRoot, type ButtonRootProps } from '#kit/controls/button/button-root.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { UnreadDot } from '../indicators/unread-dot.tsx'
import { joinClassNames, mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { textEmphasis } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'
import { threads, variants } from './thread-link-styles.ts'

type ThreadProps = ButtonRootProps & { readonly variant?: keyof typeof variants }

/** Opens the thread of a message. */
export function MwMessageThread({ variant = 'quiet', className, ...rest }: ThreadProps) {
  const { className: own } = stylex.props(
    typography[variant === 'quiet' ? 'control' : 'compactLabel'],
    focusStyles.ring,
    threads.link,
    variants[variant],
  )
  return <ButtonRoot {...rest} data-variant={variant} className={mergeClassName(own, className)} />
}

type SummaryProps = ComponentProps<'span'> & {
  readonly unread?: boolean
  /** Short and beside the text, such as the number of replies. */
  readonly meta?: ReactNode
}

export const MwMessageThreadSummary = ({ unread = false, meta, className, children, ...rest }: SummaryProps) => (
  <span {...rest} className={joinClassNames(summary, className)}>
    <MwIcon name="thread" {...stylex.props(threads.quiet)} />
    <span dir="auto" {...stylex.props(threads.text)}>
      {children}
    </span>
    {unread && <UnreadDot />}
    {meta && <span {...stylex.props(typography.metadata, threads.quiet)}>{meta}</span>}
    <MwIcon name="chevron" {...stylex.props(threads.quiet, threads.ahead)} />
  </span>
)

type LatestProps = ComponentProps<'span'> & {
  readonly media?: ReactNode
  readonly author: ReactNode
  readonly time?: ReactNode
}

/** The latest reply. */
export const MwMessageThreadLatest = ({ media, author, time, className, children, ...rest }: LatestProps) => (
  <span {...rest} className={joinClassNames(latest, className)}>
    {media && <span {...stylex.props(threads.media)}>{media}</span>}
    <span {...stylex.props(textEmphasis, threads.author)}>{author}</span>
    <span dir="auto" {...stylex.props(threads.text, threads.muted)}>
      {children}
    </span>
    {time && <span {...stylex.props(threads.quiet)}>{time}</span>}
  </span>
)

const { className: summary } = stylex.props(threads.line)
const { className: latest } = stylex.props(typography.metadata, threads.line, threads.latest)
