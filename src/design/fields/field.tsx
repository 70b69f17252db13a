import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import {
  FieldDescription,
  FieldError,
  FieldLabel,
  FieldLegend,
  FieldRoot,
  FieldSet,
} from '#kit/controls/field/field-parts.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { colorTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { dimLabelWhenDisabled, dimWhenDisabled } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'

/** A control below its label, with a description and what is wrong with it. */
export const Field = ({ className, ...rest }: ComponentProps<typeof FieldRoot>) => (
  <FieldRoot {...rest} className={mergeClassName(field, className)} />
)
export const MwFieldLabel = ({ className, ...rest }: ComponentProps<typeof FieldLabel>) => (
  <FieldLabel {...rest} className={mergeClassName(label, className)} />
)
export const MwFieldDescription = ({ className, ...rest }: ComponentProps<typeof FieldDescription>) => (
  <FieldDescription {...rest} className={mergeClassName(description, className)} />
)
export const MwFieldError = ({ className, ...rest }: ComponentProps<typeof FieldError>) => (
  <FieldError {...rest} className={mergeClassName(error, className)} />
)

/** Several fields under one title, which are disabled together. */
export const MwFieldset = ({ className, ...rest }: ComponentProps<typeof FieldSet>) => (
  <FieldSet {...rest} className={mergeClassName(fieldset, className)} />
)
export const MwFieldsetLegend = ({ className, ...rest }: ComponentProps<typeof FieldLegend>) => (
  <FieldLegend {...rest} className={mergeClassName(legend, className)} />
)

const styles = stylex.create({
  field: { display: 'grid', gap: spaceTokens.gapPair },
  description: { color: colorTokens.textMuted, margin: 0 },
  error: { color: colorTokens.textDestructive, margin: 0 },
  fieldset: { borderStyle: 'none', display: 'grid', gap: spaceTokens.size3, margin: 0, minWidth: 0, padding: 0 },
  legend: { color: colorTokens.textDefault, paddingBlockEnd: spaceTokens.size3, paddingInline: 0 },
})

const { className: field } = stylex.props(typography.body, styles.field)
const { className: label } = stylex.props(typography.fieldLabel, dimLabelWhenDisabled)
const { className: description } = stylex.props(typography.metadata, styles.description, dimWhenDisabled)
const { className: error } = stylex.props(typography.caption, styles.error)
const { className: fieldset } = stylex.props(typography.body, styles.fieldset)
const { className: legend } = stylex.props(typography.title, styles.legend)
