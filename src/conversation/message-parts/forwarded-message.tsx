import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwMessagePanel } from '#design/steps/line-parts.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { textEmphasis } from '#design/type/text-styles.ts'
import { Meta } from '#design/type/text.tsx'
import { useClock } from '#src/lib/time/clock.ts'
import { formatClockTime, formatShortDateYear, isSameDay } from '#src/lib/time/format-time.ts'
import type { ForwardedCopy } from '../message-row/row-message.ts'

type ForwardedMessageProps = {
  readonly forwarded: Pick<ForwardedCopy, 'author' | 'files' | 'from' | 'at'>
  /** What was said. */
  readonly children?: ReactNode
}

/** A copy of what was said elsewhere. */
export function ForwardedMessage({ forwarded: { author, files, from, at }, children }: ForwardedMessageProps) {
  const isToday = useClock(() => isSameDay(at, Date.now()))
  return (
    <MwMessagePanel {...stylex.props(styles.panel)}>
      <Meta {...stylex.props(styles.line)}>
        <MwIcon name="forward" size="small" />
        <span>
          Forwarded from <span {...stylex.props(textEmphasis)}>{author}</span>
        </span>
      </Meta>
      {children}
      {files.length > 0 && (
        <Meta {...stylex.props(styles.line)}>
          <MwIcon name="fileText" size="small" />
          <span>{files.join(', ')}</span>
        </Meta>
      )}
      <Meta>
        {from && `${from} · `}
        {isToday ? formatClockTime(at) : formatShortDateYear(at)}
      </Meta>
    </MwMessagePanel>
  )
}

const styles = stylex.create({
  panel: { marginBlockStart: spaceTokens.size1 },
  line: { alignItems: 'center', display: 'flex', gap: spaceTokens.size1_5 },
})
