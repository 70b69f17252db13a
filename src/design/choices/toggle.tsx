import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { ToggleGroup, ToggleRoot } from '#kit/controls/toggle/toggle-parts.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { spaceTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'
import { accentVariants, sizes, styles, variants } from './toggle-styles.ts'

type ToggleProps = ComponentProps<typeof ToggleRoot> & {
  readonly variant?: keyof typeof variants
  readonly size?: keyof typeof sizes
  readonly shape?: 'default' | 'pill'
  readonly tone?: 'neutral' | 'accent'
}

/** A button that stays pressed. */
export function Toggle(props: ToggleProps) {
  const { variant = 'plain', size = 'medium', shape = 'default', tone = 'neutral', className, ...rest } = props
  const isSmall = size === 'small' || size === 'extra-small'
  const { className: own } = stylex.props(
    typography[isSmall ? 'caption' : 'compactLabel'],
    focusStyles.ring,
    styles.toggle,
    (tone === 'accent' ? accentVariants : variants)[variant],
    sizes[size],
    shape === 'pill' && styles.pill,
  )
  return <ToggleRoot {...rest} className={mergeClassName(own, className)} />
}

type GroupProps = ComponentProps<typeof ToggleGroup> & { readonly gap?: keyof typeof gaps }

export function MwToggleGroup({ gap = 0.5, className, ...rest }: GroupProps) {
  const { className: own } = stylex.props(groupStyles.group, gaps[gap])
  return <ToggleGroup {...rest} className={mergeClassName(own, className)} />
}

const groupStyles = stylex.create({
  group: { alignItems: 'center', display: 'inline-flex', flexWrap: 'wrap', maxWidth: '100%', width: 'fit-content' },
})

const gaps = stylex.create({
  0.5: { gap: spaceTokens.size0_5 },
  1: { gap: spaceTokens.size1 },
  1.5: { gap: spaceTokens.size1_5 },
  2: { gap: spaceTokens.size2 },
})
