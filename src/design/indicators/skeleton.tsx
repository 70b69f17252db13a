import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import {
  avatarSizeTokens,
  colorTokens,
  cornerTokens,
  dimensionTokens,
  iconSizeTokens,
  motionTokens,
} from '../tokens/tokens.stylex.ts'

type Size = 'extraSmall' | 'small' | 'medium' | 'default' | 'large'
type SkeletonProps = ComponentProps<'span'> & {
  readonly variant?: keyof typeof variants
  /** Each variant has some of the sizes and ignores the others. */
  readonly size?: Size
  readonly length?: keyof typeof lengths
  readonly shape?: keyof typeof shapes
}

/** Holds the place of what is still loading. */
export function Skeleton({ variant = 'text', size, length, shape, className, ...rest }: SkeletonProps) {
  const sizes: { readonly [name in Size]?: stylex.StyleXStyles } = SIZES[variant]
  const { className: own } = stylex.props(
    styles.skeleton,
    variants[variant],
    size && sizes[size],
    length && lengths[length],
    shape && shapes[shape],
  )
  return <span aria-hidden="true" {...rest} className={joinClassNames(own, className)} />
}

const sweep = stylex.keyframes({ from: { translate: '25%' }, to: { translate: '-75%' } })
const CALM = '@media (prefers-reduced-motion: reduce), (prefers-reduced-transparency: reduce)'

const styles = stylex.create({
  skeleton: {
    // A moved element costs less than a moved background when a page shows many.
    '::after': {
      animationDuration: motionTokens.durationPulse,
      animationIterationCount: 'infinite',
      animationName: sweep,
      animationTimingFunction: 'linear',
      backgroundImage: `linear-gradient(90deg, transparent 25%, ${colorTokens.backgroundNeutralTint} 50%, transparent 75%)`,
      content: '""',
      display: { default: 'block', [CALM]: 'none', ':is(.reduce-motion *)': 'none' },
      height: '100%',
      left: 0,
      position: 'absolute',
      top: 0,
      width: '200%',
    },
    backgroundColor: colorTokens.backgroundPanel,
    display: 'block',
    maxWidth: '100%',
    overflow: 'hidden',
    position: 'relative',
  },
})

const variants = stylex.create({
  text: { borderRadius: cornerTokens.cornerSmall, height: iconSizeTokens.sizeWidthSmall, width: '100%' },
  block: { borderRadius: cornerTokens.cornerMedium, height: dimensionTokens.heightLarge, width: '100%' },
  card: { borderRadius: cornerTokens.cornerLarge, height: dimensionTokens.heightSkeletonCard, width: '100%' },
  avatar: {
    borderRadius: cornerTokens.cornerFull,
    flexShrink: 0,
    height: avatarSizeTokens.sizeDiameterDefault,
    width: avatarSizeTokens.sizeDiameterDefault,
  },
})

const heights = stylex.create({
  smallText: { height: dimensionTokens.heightSkeletonLineSmall },
  largeText: { height: iconSizeTokens.sizeWidthMedium },
  smallBlock: { height: dimensionTokens.heightSmall },
  mediumBlock: { height: dimensionTokens.heightMedium },
  largeCard: { height: dimensionTokens.heightSkeletonCardLarge },
})
const diameters = stylex.create({
  extraSmall: { [avatarSizeTokens.sizeDiameterDefault]: avatarSizeTokens.sizeDiameterExtraSmall },
  small: { [avatarSizeTokens.sizeDiameterDefault]: avatarSizeTokens.sizeDiameterSmall },
  medium: { [avatarSizeTokens.sizeDiameterDefault]: avatarSizeTokens.sizeDiameterMedium },
  large: { [avatarSizeTokens.sizeDiameterDefault]: avatarSizeTokens.sizeDiameterLarge },
})
const SIZES = {
  text: { small: heights.smallText, large: heights.largeText },
  block: { small: heights.smallBlock, medium: heights.mediumBlock },
  card: { large: heights.largeCard },
  avatar: diameters,
}

const lengths = stylex.create({
  short: { width: dimensionTokens.widthSkeletonShort },
  medium: { width: dimensionTokens.widthSkeletonMedium },
  long: { width: dimensionTokens.widthSkeletonLong },
})
const shapes = stylex.create({
  circle: { borderRadius: cornerTokens.cornerFull },
  rounded: { borderRadius: cornerTokens.cornerPanel },
  square: { borderRadius: 0 },
})
