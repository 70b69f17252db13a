import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import {
  FieldDescription,
  FieldError,
  FieldLabel,
  FieldLegend,
  FieldRoot,
  FieldSet,
} from '#kit/controls/field/field-parts.tsx'
import { styled } from '../styles/styled.tsx'
import { colorTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { dimLabelWhenDisabled, dimWhenDisabled } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'

/** A control below its label, with a description and what is wrong with it. */
export const Field = styled(FieldRoot, () => stylex.props(typography.body, styles.field))
export const MwFieldLabel = styled(FieldLabel, () => stylex.props(typography.fieldLabel, dimLabelWhenDisabled))
export const MwFieldDescription = styled(FieldDescription, () =>
  stylex.props(typography.metadata, styles.description, dimWhenDisabled),
)
export const MwFieldError = styled(FieldError, () => stylex.props(typography.caption, styles.error))

type LabelledFieldProps = ComponentProps<typeof Field> & { readonly label: string; readonly children: ReactNode }

export const LabelledField = ({ label, children, ...rest }: LabelledFieldProps) => (
  <Field {...rest}>
    <MwFieldLabel>{label}</MwFieldLabel>
    {children}
  </Field>
)

/** Several fields under one title, which are disabled together. */
export const MwFieldset = styled(FieldSet, () => stylex.props(typography.body, styles.fieldset))
export const MwFieldsetLegend = styled(FieldLegend, () => stylex.props(typography.title, styles.legend))

const styles = stylex.create({
  field: { display: 'grid', gap: spaceTokens.gapPair },
  description: { color: colorTokens.textMuted, margin: 0 },
  error: { color: colorTokens.textDestructive, margin: 0 },
  fieldset: { borderStyle: 'none', display: 'grid', gap: spaceTokens.size3, margin: 0, minWidth: 0, padding: 0 },
  legend: { color: colorTokens.textDefault, paddingBlockEnd: spaceTokens.size3, paddingInline: 0 },
})
