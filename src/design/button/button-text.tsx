import * as stylex from '@stylexjs/stylex'
import { Children, isValidElement, type ComponentProps, type ReactNode } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { textTrim } from '../type/text-styles.ts'
import { spaceTokens } from '../tokens/tokens.stylex.ts'

/** Text that is centred by its letters, not by the room around them. */
export const MwButtonLabel = ({ className, ...rest }: ComponentProps<'span'>) => (
  <span {...rest} className={joinClassNames(trimmed, className)} />
)

/** Gives every run of text between other children a trimmed element of its own. */
export function mwWrapButtonText(children: ReactNode, truncate = false): ReactNode {
  const list = Children.toArray(children)
  if (!list.some(isText)) return children
  const wrapped: ReactNode[] = []
  let run = ''
  const endRun = () => {
    if (!run) return
    wrapped.push(
      <span key={`text-${wrapped.length}`} className={truncate ? truncated : trimmed}>
        {run}
      </span>,
    )
    run = ''
  }
  for (const child of list) {
    if (isText(child)) {
      run += child
      continue
    }
    endRun()
    if (isValidElement(child)) wrapped.push(child)
  }
  endRun()
  return wrapped
}

const isText = (child: ReactNode): child is string | number => typeof child === 'string' || typeof child === 'number'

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
