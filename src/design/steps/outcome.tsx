import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { entrances } from '../motion/entrances.ts'
import { mergeClassName } from '../styles/class-names.ts'
import {
  MwMessageFoldLineMark,
  MwMessageCollapsible,
  MwMessageFoldLine,
  MwMessageFoldLineHeader,
  MwMessageFoldLineText,
} from './fold-line.tsx'

type OutcomeProps = Omit<ComponentProps<typeof MwMessageFoldLine>, 'children'> & {
  /** "approved" and "answered" mean yes; every other word means no. */
  readonly outcome: string
  /** What the line opens to show. */
  readonly detail?: ReactNode
  readonly time?: ReactNode
  readonly children?: ReactNode
}

/** How a request ended. */
export function MwMessageOutcome({ outcome, detail, time, className, children, ...rest }: OutcomeProps) {
  const hasDetail = detail !== undefined && detail !== null && detail !== false
  const isPositive = outcome === 'approved' || outcome === 'answered'
  return (
    <MwMessageFoldLine
      role="status"
      plain={!hasDetail}
      {...rest}
      data-outcome={outcome}
      className={mergeClassName(arriving, className)}
    >
      <MwMessageFoldLineHeader>
        <MwMessageFoldLineMark>
          <MwIcon name={isPositive ? 'check' : 'minus'} />
        </MwMessageFoldLineMark>
        <MwMessageFoldLineText>{children}</MwMessageFoldLineText>
        {time}
      </MwMessageFoldLineHeader>
      {hasDetail && <MwMessageCollapsible>{detail}</MwMessageCollapsible>}
    </MwMessageFoldLine>
  )
}

const { className: arriving } = stylex.props(entrances.rise)
