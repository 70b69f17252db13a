import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { textTrim } from '../type/text-styles.ts'
import { wrapTextRuns } from '../type/wrap-text-runs.ts'
import { spaceTokens } from '../tokens/tokens.stylex.ts'

/** Text that is centred by its letters, not by the room around them. */
export const MwButtonLabel = ({ className, ...rest }: ComponentProps<'span'>) => (
  <span {...rest} className={joinClassNames(trimmed, className)} />
)

/** Gives every run of text between other children a trimmed element of its own. */
export const mwWrapButtonText = (children: ReactNode, truncate = false): ReactNode =>
  wrapTextRuns(children, (text, key) => (
    <span key={key} className={truncate ? truncated : trimmed}>
      {text}
    </span>
  ))

const styles = stylex.create({
  truncated: {
    // Room for what reaches above capitals and below the baseline, which would be cut off.
    marginBlock: `calc(${spaceTokens.size1} * -1)`,
    minWidth: 0,
    overflow: 'hidden',
    paddingBlock: spaceTokens.size1,
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
})

const { className: trimmed } = stylex.props(textTrim.trim)
const { className: truncated } = stylex.props(textTrim.trim, styles.truncated)
