import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { fieldStyles } from '#design/fields/field-styles.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { keyboardFocusProps } from '#design/styles/keyboard-focus.ts'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { CommandInput, CommandRoot } from '#kit/collections/command/command-parts.tsx'

/** A search with its list, among the other content of a dialog. */
export const InlineCommand = (props: Omit<ComponentProps<typeof CommandRoot>, 'className'>) => (
  <CommandRoot {...props} className={root} />
)

export const InlineCommandInput = (props: Omit<ComponentProps<typeof CommandInput>, 'className'>) => (
  <CommandInput {...props} {...keyboardFocusProps({})} className={input} />
)

const styles = stylex.create({
  root: { display: 'flex', flexDirection: 'column', gap: spaceTokens.size2, minWidth: 0 },
  input: {
    flexShrink: 0,
    height: dimensionTokens.heightMedium,
    minWidth: 0,
    paddingBlock: 0,
    paddingInline: spaceTokens.paddingControl,
    width: '100%',
  },
})

const { className: root } = stylex.props(typography.body, styles.root)
const { className: input } = stylex.props(
  typography.input,
  focusStyles.text,
  fieldStyles.frame,
  fieldStyles.disabled,
  fieldStyles.text,
  styles.input,
)
