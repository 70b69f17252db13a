import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { typography } from './typography.ts'

type KeyboardKeyProps = ComponentProps<'kbd'> & { readonly variant?: keyof typeof variants }

/** A key or a shortcut. */
export function KeyboardKey({ variant = 'default', className, ...rest }: KeyboardKeyProps) {
  const { className: own } = stylex.props(typography[variant === 'default' ? 'shortcut' : 'caption'], variants[variant])
  return <kbd {...rest} className={joinClassNames(own, className)} />
}

const variants = stylex.create({
  default: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerSmall,
    boxSizing: 'border-box',
    color: colorTokens.textDefault,
    display: 'inline-flex',
    justifyContent: 'center',
    minHeight: dimensionTokens.heightExtraSmall,
    minWidth: dimensionTokens.heightExtraSmall,
    paddingInline: spaceTokens.size1,
  },
  plain: { color: `var(--mw-keyboard-key-color, ${colorTokens.textMuted})` },
  value: { color: colorTokens.textDefault },
})
