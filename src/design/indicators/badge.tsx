import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { mwWrapButtonText } from '../button/button-text.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

type BadgeProps = ComponentProps<'span'> & {
  readonly variant?: keyof typeof variants
  readonly size?: keyof typeof sizes
}

/** A short label. */
export function Badge({ variant = 'secondary', size = 'medium', className, children, ...rest }: BadgeProps) {
  const { className: own } = stylex.props(typography.caption, styles.badge, variants[variant], sizes[size])
  return (
    <span {...rest} className={joinClassNames(own, className)}>
      {mwWrapButtonText(children)}
    </span>
  )
}

export const SmallBadge = (props: BadgeProps) => <Badge size="small" {...props} />

const LINE_HEIGHT = 'var(--mw-semantic-font-line-height-metadata)'

const styles = stylex.create({
  badge: {
    alignItems: 'center',
    // Also those without a visible border have one, so that badges of all kinds line up.
    borderColor: 'transparent',
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    boxSizing: 'border-box',
    display: 'inline-flex',
    fontVariantNumeric: 'tabular-nums',
    gap: spaceTokens.size1,
    justifyContent: 'center',
    lineHeight: LINE_HEIGHT,
    maxWidth: '100%',
    // Unlike `anywhere` it keeps the room for a whole word.
    overflowWrap: 'break-word',
    paddingBlock: 0,
  },
})

const variants = stylex.create({
  primary: { backgroundColor: colorTokens.backgroundAccentTint, color: colorTokens.textAccent },
  secondary: { backgroundColor: colorTokens.backgroundNeutralTint, color: colorTokens.textDefault },
  success: { backgroundColor: colorTokens.backgroundSuccessSubtle, color: colorTokens.textSuccess },
  warning: { backgroundColor: colorTokens.backgroundWarningSubtle, color: colorTokens.textWarning },
  destructive: { backgroundColor: colorTokens.backgroundDestructiveTint, color: colorTokens.textDestructive },
  outline: { borderColor: colorTokens.borderDefault, color: colorTokens.textDefault },
})

const sizes = stylex.create({
  medium: {
    borderRadius: cornerTokens.cornerFull,
    minHeight: dimensionTokens.heightMark,
    paddingInline: spaceTokens.size2,
  },
  small: { borderRadius: cornerTokens.cornerSmall, minHeight: LINE_HEIGHT, paddingInline: spaceTokens.size1 },
})
