import * as stylex from '@stylexjs/stylex'
import { InputRoot, type InputRootProps } from '#kit/text-entry/text-roots.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { keyboardFocusProps } from '../styles/keyboard-focus.ts'
import { cornerTokens, dimensionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'
import { fieldStyles } from './field-styles.ts'

type InputProps = InputRootProps & {
  /** `plain` looks like the text around it. */
  readonly variant?: 'text' | 'code' | 'plain'
}

/** One line of text. */
export function Input({ variant = 'text', className, ...rest }: InputProps) {
  const { className: own } = stylex.props(
    typography.input,
    focusStyles.text,
    fieldStyles.frame,
    fieldStyles.invalid,
    fieldStyles.disabled,
    fieldStyles.text,
    styles.input,
    variant === 'code' && fieldStyles.code,
    variant === 'plain' && styles.plain,
  )
  return <InputRoot {...rest} {...keyboardFocusProps(rest)} className={mergeClassName(own, className)} />
}

const styles = stylex.create({
  input: {
    // With it, the wheel changes the number while somebody scrolls past. The arrow keys step all the same.
    '::-webkit-inner-spin-button': { display: 'none' },
    '::file-selector-button': {
      backgroundColor: 'transparent',
      borderStyle: 'none',
      color: 'inherit',
      font: 'inherit',
      marginInlineEnd: spaceTokens.size2,
      padding: 0,
    },
    // The browser puts the name of a file at the top.
    alignContent: 'center',
    height: dimensionTokens.heightMedium,
    minWidth: 0,
    paddingBlock: 0,
    paddingInline: spaceTokens.paddingControl,
    width: '100%',
  },
  plain: {
    backdropFilter: 'none',
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'none',
    fieldSizing: 'content',
    fontFamily: 'inherit',
    fontSize: 'inherit',
    fontWeight: 'inherit',
    height: 'auto',
    letterSpacing: 'inherit',
    lineHeight: 'inherit',
    maxWidth: '100%',
    minWidth: dimensionTokens.widthPlainFieldMinimum,
    overflow: 'hidden',
    paddingInline: 0,
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
    width: 'auto',
  },
})
