import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { Textarea } from '#design/fields/textarea.tsx'
import { mergeClassName } from '#design/styles/class-names.ts'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { composerHeight } from './composer-height.ts'

/** A text field for what somebody says. It grows with its text, up to its greatest height, when it is `plain`. */
export const AutoGrowTextarea = ({ variant, className, ...rest }: ComponentProps<typeof Textarea>) =>
  variant === 'plain' ? (
    <Textarea {...rest} variant="composer" autoResize className={mergeClassName(growing, className)} />
  ) : (
    <Textarea {...rest} variant={variant} className={mergeClassName(fixed, className)} />
  )

const styles = stylex.create({
  fixed: { fieldSizing: 'fixed' },
  // One line is as high as the buttons beside it.
  growing: { minHeight: dimensionTokens.heightMedium },
})
const { className: growing } = stylex.props(composerHeight.grows, styles.growing)
const { className: fixed } = stylex.props(styles.fixed)
