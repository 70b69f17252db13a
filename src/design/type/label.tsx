import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { LabelRoot } from '#kit/text-entry/label.ts'
import { mergeClassName } from '../styles/class-names.ts'
import { dimLabelWhenDisabled } from './text-styles.ts'
import { typography } from './typography.ts'

/** Names a control, and presses it when it is pressed. */
export const Label = ({ className, ...rest }: ComponentProps<typeof LabelRoot>) => (
  <LabelRoot {...rest} className={mergeClassName(own, className)} />
)

const styles = stylex.create({ label: { userSelect: 'none' } })

const { className: own } = stylex.props(typography.formLabel, styles.label, dimLabelWhenDisabled)
