import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { visuallyHidden } from './text-styles.ts'
import { colorTokens } from '../tokens/tokens.stylex.ts'

/** Shows a short time; `full` is the whole date, for screen readers and under the pointer. */
export const Time = ({ full, className, children, ...rest }: ComponentProps<'time'> & { readonly full?: string }) => (
  <time {...rest} title={full ?? rest.title} className={joinClassNames(own, className)}>
    {full === undefined ? (
      children
    ) : (
      <>
        <span aria-hidden="true">{children}</span>
        <span className={hidden}>{full}</span>
      </>
    )}
  </time>
)

const styles = stylex.create({
  time: {
    color: colorTokens.textMuted,
    fontVariantNumeric: 'tabular-nums',
    position: 'relative',
    whiteSpace: 'nowrap',
  },
})

const { className: own } = stylex.props(styles.time)
const { className: hidden } = stylex.props(visuallyHidden)
