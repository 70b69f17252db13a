import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'

/** A form as high as its dialog lets it be, so that the body between header and footer scrolls. */
export const DialogForm = (
  props: Pick<ComponentProps<'form'>, 'onSubmit' | 'children' | 'ref' | 'noValidate' | 'aria-label'>,
) => <MwStack as="form" gap={4} {...props} {...stylex.props(styles.form)} />

const styles = stylex.create({ form: { minHeight: 0 } })
