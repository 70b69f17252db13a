import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { visuallyHidden } from './text-styles.ts'
import { typography } from './typography.ts'

type HeadingProps = ComponentProps<'h2'> & { readonly level?: 'h1' | 'h2' | 'h3' | 'h4' | 'h5' | 'h6' }

export function MwHeading({ level: Heading = 'h2', className, ...rest }: HeadingProps) {
  const { className: own } = stylex.props(typography.title, styles.heading)
  return <Heading {...rest} className={joinClassNames(own, className)} />
}

/** Says to screen readers what has changed on the page. */
export function MwStatusText({ className, ...rest }: ComponentProps<'p'>) {
  const { className: own } = stylex.props(visuallyHidden)
  return <p role="status" {...rest} className={joinClassNames(own, className)} />
}

const styles = stylex.create({ heading: { margin: 0, minWidth: 0 } })
