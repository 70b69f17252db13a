import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { colorTokens, cornerTokens, dimensionTokens, motionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

type EmptyProps = ComponentProps<'div'> & { readonly size?: keyof typeof sizes }

/** What a list or a screen shows while there is nothing in it. */
export function Empty({ size, className, ...rest }: EmptyProps) {
  const { className: own } = stylex.props(styles.empty, size && sizes[size])
  return <div {...rest} className={joinClassNames(own, className)} />
}

export const MwEmptyHeader = styled('div', () => stylex.props(styles.header))

type MediaProps = ComponentProps<'div'> & { readonly variant?: keyof typeof media }

export function MwEmptyMedia({ variant = 'icon', className, ...rest }: MediaProps) {
  const { className: own } = stylex.props(styles.media, media[variant])
  return <div {...rest} data-variant={variant} className={joinClassNames(own, className)} />
}

export const MwEmptyTitle = ({ className, children, ...rest }: ComponentProps<'h3'>) => (
  <h3 {...rest} className={joinClassNames(title, className)}>
    {children}
  </h3>
)

export const MwEmptyDescription = styled('p', () => stylex.props(typography.body, styles.text, styles.description))

export const MwEmptyActions = styled('div', () => stylex.props(styles.actions))

const CALM = '@media (prefers-reduced-motion: reduce)'

const rise = stylex.keyframes({ from: { opacity: 0, translate: `0 ${spaceTokens.size2}` } })
const pop = stylex.keyframes({ from: { opacity: 0, scale: 0.6 } })

const arrival = {
  animationDuration: motionTokens.durationEmphasis,
  animationFillMode: 'backwards',
  animationName: { default: rise, [CALM]: 'none' },
  animationTimingFunction: motionTokens.easingStandard,
}

const styles = stylex.create({
  empty: {
    alignContent: 'center',
    display: 'grid',
    gap: spaceTokens.size4,
    justifyItems: 'center',
    minWidth: 0,
    padding: spaceTokens.size6,
    textAlign: 'center',
    width: '100%',
  },
  header: {
    ...arrival,
    display: 'grid',
    gap: spaceTokens.size2,
    justifyItems: 'center',
    maxWidth: dimensionTokens.widthPopover,
  },
  media: { alignItems: 'center', display: 'inline-flex', justifyContent: 'center' },
  text: { margin: 0, overflowWrap: 'anywhere', textWrap: 'balance' },
  description: { color: colorTokens.textMuted },
  actions: {
    ...arrival,
    alignItems: 'center',
    animationDelay: `calc(${motionTokens.durationStagger} * 2)`,
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size2,
    justifyContent: 'center',
  },
})

const sizes = stylex.create({
  small: { minHeight: dimensionTokens.heightEmptySmall },
  medium: { minHeight: dimensionTokens.heightEmptyMedium },
})

const media = stylex.create({
  icon: { color: colorTokens.textMuted },
  mark: {
    animationDelay: motionTokens.durationStagger,
    animationDuration: motionTokens.durationEmphasis,
    animationFillMode: 'backwards',
    animationName: { default: pop, [CALM]: 'none' },
    animationTimingFunction: motionTokens.easingSpring,
    backgroundColor: colorTokens.backgroundStrong,
    borderRadius: cornerTokens.cornerFull,
    color: colorTokens.textOnInverse,
    height: dimensionTokens.heightLarge,
    width: dimensionTokens.heightLarge,
  },
})

const { className: title } = stylex.props(typography.title, styles.text)
