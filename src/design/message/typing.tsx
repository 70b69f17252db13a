import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  opacityTokens,
  spaceTokens,
} from '../tokens/tokens.stylex.ts'
import { textEmphasis } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'
import { typingMarker } from './message.stylex.ts'

/** Says who is typing. It stays on the page without a text, so that the first one is announced too. */
export const MwMessageTyping = ({ className, children, ...rest }: ComponentProps<'p'>) => (
  <p role="status" aria-live="polite" {...rest} className={joinClassNames(line, className)}>
    {children && (
      <span aria-hidden="true" {...stylex.props(styles.dots)}>
        <span {...stylex.props(styles.dot)} />
        <span {...stylex.props(styles.dot)} />
        <span {...stylex.props(styles.dot)} />
      </span>
    )}
    {children}
  </p>
)

export const MwMessageTypingAvatars = styled('span', () => stylex.props(styles.avatars), {
  'aria-hidden': 'true',
  'data-slot': 'message-typing-avatars',
})

type TypingAvatarProps = ComponentProps<'span'> & {
  /** For bots, whose pictures show by themselves that they think. */
  readonly still?: boolean
}

export function MwMessageTypingAvatar({ still = false, className, ...rest }: TypingAvatarProps) {
  const { className: own } = stylex.props(styles.avatar, !still && styles.bobbing)
  return <span {...rest} className={joinClassNames(own, className)} />
}

export const MwMessageTypingName = styled('span', () => stylex.props(textEmphasis))

const hop = stylex.keyframes({
  '0%, 60%, 100%': { opacity: opacityTokens.contentDisabled, translate: 'none' },
  '30%': { opacity: 1, translate: `0 calc(${spaceTokens.size1} * -1)` },
})
const bob = stylex.keyframes({
  '0%, 50%, 100%': { translate: 'none' },
  '25%': { translate: `0 calc(${spaceTokens.size0_5} * -1)` },
})

/** Where people want less motion, durations are scaled to nothing, but not that of something endless. */
const CALM = '@container style(--mw-motion-scale: 0)'
const HAS_AVATARS = ':has([data-slot="message-typing-avatars"])'

const styles = stylex.create({
  // No flex container: it would drop the blanks around the names.
  line: {
    color: colorTokens.textMuted,
    lineHeight: dimensionTokens.heightSmall,
    margin: 0,
    minHeight: dimensionTokens.heightSmall,
    minWidth: 0,
  },
  dots: {
    display: { default: 'inline-flex', [stylex.when.ancestor(HAS_AVATARS, typingMarker)]: 'none' },
    gap: `calc(${spaceTokens.size1} * 0.75)`,
    marginInlineEnd: spaceTokens.size2,
    verticalAlign: 'middle',
  },
  dot: {
    animationDelay: {
      default: null,
      ':nth-child(2)': motionTokens.durationFast,
      ':nth-child(3)': `calc(${motionTokens.durationFast} * 2)`,
    },
    animationDuration: motionTokens.durationPulse,
    animationIterationCount: 'infinite',
    animationName: { default: hop, [CALM]: 'none' },
    animationTimingFunction: motionTokens.easingStandard,
    backgroundColor: 'currentColor',
    borderRadius: cornerTokens.cornerFull,
    forcedColorAdjust: 'none',
    height: spaceTokens.size1,
    opacity: opacityTokens.contentDisabled,
    width: spaceTokens.size1,
  },
  avatars: {
    alignItems: 'center',
    display: 'inline-flex',
    flexShrink: 0,
    gap: spaceTokens.size0_5,
    marginInlineEnd: spaceTokens.size1_5,
    verticalAlign: 'middle',
  },
  avatar: { borderRadius: cornerTokens.cornerFull, display: 'inline-flex' },
  bobbing: {
    animationDelay: {
      default: null,
      ':nth-child(2)': motionTokens.durationFast,
      ':nth-child(3)': `calc(${motionTokens.durationFast} * 2)`,
      ':nth-child(4)': `calc(${motionTokens.durationFast} * 3)`,
    },
    animationDuration: `calc(${motionTokens.durationPulse} * 2)`,
    animationIterationCount: 'infinite',
    animationName: { default: bob, [CALM]: 'none' },
    animationTimingFunction: 'ease-in-out',
  },
})

const { className: line } = stylex.props(typography.metadata, styles.line, typingMarker)
