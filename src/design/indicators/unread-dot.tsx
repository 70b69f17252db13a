import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { dotSizeTokens } from '../tokens/component-tokens.stylex.ts'
import { visuallyHidden } from '../type/text-styles.ts'
import { colorTokens, cornerTokens, motionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'

type UnreadDotProps = Omit<ComponentProps<'span'>, 'children'> & {
  readonly tone?: keyof typeof tones
  readonly size?: keyof typeof sizes
  readonly placement?: keyof typeof placements
  /** What screen readers hear; null where other words say it already. */
  readonly label?: string | null
}

export function UnreadDot(props: UnreadDotProps) {
  const { tone = 'unread', size = 'default', placement = 'inline', className, ...others } = props
  const { label = tone === 'mention' ? 'Mentioned' : 'Unread', ...rest } = others
  const { className: own } = stylex.props(styles.dot, tones[tone], sizes[size], placements[placement])
  return (
    <span
      {...rest}
      aria-hidden={label === null ? 'true' : undefined}
      data-tone={tone}
      data-placement={placement}
      data-size={size}
      className={joinClassNames(own, className)}
    >
      {/* The space keeps it apart from the word before. */}
      {label !== null && <span className={hidden}> {label}</span>}
    </span>
  )
}

const { className: hidden } = stylex.props(visuallyHidden)
const grow = stylex.keyframes({ from: { opacity: 0, scale: 0 } })

const styles = stylex.create({
  dot: {
    animationDuration: motionTokens.durationStandard,
    animationName: { default: grow, '@media (prefers-reduced-motion: reduce)': 'none' },
    animationTimingFunction: motionTokens.easingStandard,
    borderRadius: cornerTokens.cornerFull,
    display: 'inline-block',
    flexShrink: 0,
    forcedColorAdjust: 'none',
    verticalAlign: 'middle',
  },
})

const tones = stylex.create({
  unread: { backgroundColor: colorTokens.backgroundAccentVivid },
  mention: { backgroundColor: colorTokens.backgroundDestructive },
})

const sizes = stylex.create({
  default: { height: dotSizeTokens.diameterDefault, width: dotSizeTokens.diameterDefault },
  small: { height: dotSizeTokens.diameterSmall, width: dotSizeTokens.diameterSmall },
})

const placements = stylex.create({
  inline: { position: 'relative' },
  corner: { insetBlockStart: spaceTokens.size1, insetInlineEnd: spaceTokens.size1, position: 'absolute' },
  /** Just outside the start edge. */
  edge: {
    insetBlock: 0,
    insetInlineEnd: `calc(100% + ${spaceTokens.size0_5})`,
    marginBlock: 'auto',
    position: 'absolute',
  },
})
