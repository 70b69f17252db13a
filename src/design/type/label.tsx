import * as stylex from '@stylexjs/stylex'
import { LabelRoot } from '#kit/text-entry/label.ts'
import { styled } from '../styles/styled.tsx'
import { dimLabelWhenDisabled } from './text-styles.ts'
import { typography } from './typography.ts'

/** Names a control, and presses it when it is pressed. */
export const Label = styled(LabelRoot, () => stylex.props(typography.formLabel, styles.label, dimLabelWhenDisabled))

const styles = stylex.create({ label: { userSelect: 'none' } })
