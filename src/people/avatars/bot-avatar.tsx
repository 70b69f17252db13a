import * as stylex from '@stylexjs/stylex'
import { type CSSProperties, useSyncExternalStore } from 'react'
import { joinClassNames } from '#design/styles/class-names.ts'
import { avatarSizeTokens, opacityTokens } from '#design/tokens/tokens.stylex.ts'
import type { AvatarMember } from './avatar-member.ts'
import { botAvatarSeeds } from './bot-avatar-seeds.ts'
import { botAvatarShapes } from './bot-avatar-shapes.tsx'

export type AvatarLook = {
  /** "call": as large as the tile of a call wants it. */
  readonly size?: 'extraSmall' | 'small' | 'medium' | 'default' | 'large' | 'call'
  readonly className?: string
  readonly style?: CSSProperties
}

type BotAvatarProps = AvatarLook & {
  /** The bot's id, or a face. */
  readonly seed: string
  readonly mood?: AvatarMember['mood']
  /** Moves also while the bot rests. */
  readonly live?: boolean
}

const RESTING = new Set<string>(['idle', 'done', 'asleep'])

/** A bot's drawn face. It turns while the bot is at work. */
export function BotAvatar(props: BotAvatarProps) {
  const { seed, mood = 'idle', live = false, size = 'default', className, style } = props
  const face = useSyncExternalStore(botAvatarSeeds.subscribe, () => botAvatarSeeds.get(seed)) ?? seed
  const isTurning = live || !RESTING.has(mood)
  const { className: own } = stylex.props(styles.avatar, sizes[size], mood === 'asleep' && styles.asleep)
  return (
    <span data-slot="bot-avatar" aria-hidden className={joinClassNames(own, className)} style={style}>
      <svg viewBox="-12 -12 24 24" {...stylex.props(styles.drawing, isTurning && styles.turning)}>
        {botAvatarShapes(face)}
      </svg>
    </span>
  )
}

const turn = stylex.keyframes({ to: { transform: 'rotate(1turn)' } })

const styles = stylex.create({
  avatar: {
    display: 'inline-flex',
    // The avatar of a muted direct chat.
    filter: { default: null, ':is([data-muted-dm] *)': 'grayscale(1)' },
    flexShrink: 0,
    height: avatarSizeTokens.sizeDiameterDefault,
    verticalAlign: 'middle',
    width: avatarSizeTokens.sizeDiameterDefault,
  },
  asleep: { opacity: opacityTokens.contentFaded },
  drawing: { height: '100%', width: '100%' },
  turning: {
    animationDuration: '8s',
    animationIterationCount: 'infinite',
    animationName: {
      default: turn,
      ':is(.reduce-motion *)': 'none',
      '@media (prefers-reduced-motion: reduce)': 'none',
    },
    animationTimingFunction: 'linear',
  },
})

const sized = (diameter: string) => ({ height: diameter, width: diameter })
const sizes = stylex.create({
  extraSmall: sized(avatarSizeTokens.sizeDiameterExtraSmall),
  small: sized(avatarSizeTokens.sizeDiameterSmall),
  medium: sized(avatarSizeTokens.sizeDiameterMedium),
  default: {},
  large: sized(avatarSizeTokens.sizeDiameterLarge),
  call: {},
})
