import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { colorTokens, cornerTokens, spaceTokens } from '../tokens/tokens.stylex.ts'

type AccentTextProps = Omit<ComponentProps<'span'>, 'onClick' | 'ref'> & {
  /** About the person who reads it. */
  readonly self?: boolean
  /** What it names is gone. */
  readonly missing?: boolean
  readonly onClick?: ComponentProps<'button'>['onClick']
}

/** Names somebody or something within a text. */
export function MwMessageAccentText(props: AccentTextProps) {
  const { self = false, missing = false, onClick, className, children, ...rest } = props
  const isButton = onClick !== undefined && !missing
  const { className: own } = stylex.props(
    styles.chip,
    self && styles.self,
    isButton && [focusStyles.ring, styles.button],
    missing && styles.missing,
  )
  const look = joinClassNames(own, className)
  if (!isButton)
    return (
      <span {...rest} className={look}>
        {children}
      </span>
    )
  return (
    <button type="button" {...(rest as ComponentProps<'button'>)} onClick={onClick} className={look}>
      {children}
    </button>
  )
}

const HOVERED = ':is(:hover, [data-preview~="hover"])'

const styles = stylex.create({
  // A flex box would end the line for whoever selects it, and break it for whoever copies it.
  chip: {
    backgroundColor: colorTokens.backgroundAccentTint,
    borderRadius: cornerTokens.cornerSmall,
    color: colorTokens.textAccent,
    display: 'inline-block',
    fontWeight: 'var(--mw-semantic-font-weight-header)',
    maxWidth: '100%',
    overflow: 'hidden',
    paddingInline: `calc(${spaceTokens.size1} * 0.75)`,
    textOverflow: 'ellipsis',
    userSelect: 'text',
    verticalAlign: 'bottom',
    whiteSpace: 'nowrap',
  },
  self: { backgroundColor: colorTokens.backgroundAccentTintHover },
  button: {
    backgroundColor: {
      default: colorTokens.backgroundAccentTint,
      [HOVERED]: colorTokens.backgroundAccentTintHover,
    },
    borderStyle: 'none',
    cursor: 'pointer',
    fontFamily: 'inherit',
    fontSize: 'inherit',
    letterSpacing: 'inherit',
    lineHeight: 'inherit',
    margin: 0,
    paddingBlock: 0,
  },
  missing: {
    backgroundColor: colorTokens.backgroundNeutralTint,
    color: colorTokens.textMuted,
    textDecoration: 'line-through',
  },
})
