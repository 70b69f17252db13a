import * as stylex from '@stylexjs/stylex'
import { TextareaRoot, type TextareaRootProps } from '#kit/text-entry/text-roots.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { keyboardFocusProps } from '../styles/keyboard-focus.ts'
import { dimensionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'
import { fieldStyles } from './field-styles.ts'

type TextareaProps = TextareaRootProps & {
  /** `composer` is for a frame that shows the focus itself. */
  readonly variant?: 'default' | 'plain' | 'composer' | 'code'
}

/** Several lines of text; it grows with them. */
export function Textarea({ variant = 'default', className, ...rest }: TextareaProps) {
  const isBare = variant === 'plain' || variant === 'composer'
  const { className: own } = stylex.props(
    typography.input,
    focusStyles.text,
    fieldStyles.frame,
    fieldStyles.invalid,
    fieldStyles.disabled,
    fieldStyles.text,
    styles.textarea,
    rest.rows === 1 && styles.oneLine,
    variant === 'code' && fieldStyles.code,
    isBare && styles.plain,
    variant === 'composer' && styles.composer,
  )
  return <TextareaRoot {...rest} {...keyboardFocusProps(rest)} className={mergeClassName(own, className)} />
}

/** A text area that grows with its text leaves them out of account by itself. */
const ROWS = `calc(attr(rows type(<number>), 1) * 1lh + 2 * (${spaceTokens.size2} + ${strokeTokens.widthHairline}))`

const styles = stylex.create({
  textarea: {
    // In a line of text it would leave room below.
    display: 'block',
    fieldSizing: 'content',
    minHeight: `max(${dimensionTokens.heightTextareaMinimum}, ${ROWS})`,
    minWidth: 0,
    paddingBlock: spaceTokens.size2,
    paddingInline: spaceTokens.paddingControl,
    resize: 'vertical',
    width: '100%',
  },
  oneLine: {
    minHeight: dimensionTokens.heightLarge,
    paddingBlock: `calc((${dimensionTokens.heightLarge} - 1lh) / 2 - ${strokeTokens.widthHairline})`,
  },
  plain: { backdropFilter: 'none', backgroundColor: 'transparent', borderStyle: 'none', resize: 'none' },
  composer: { boxShadow: 'none', outline: 'none', paddingBlock: spaceTokens.size1_5 },
})
