import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ReactNode, useContext } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { colorTokens, identityColorTokens, motionTokens } from '../tokens/tokens.stylex.ts'
import { AvatarContext } from './avatar-context.ts'

type Shape = 'orbit' | 'rings' | 'sun' | 'moon' | 'cluster' | 'bloom'
type AvatarGlyphProps = ComponentProps<'svg'> & { readonly shape: Shape }

/** A drawn avatar. It moves while its owner is working. */
export function MwAvatarGlyph({ shape, className, ...rest }: AvatarGlyphProps) {
  const { isWorking } = useContext(AvatarContext)
  // Outside data may name a shape that isn't there.
  const known = Object.hasOwn(drawings, shape) ? shape : 'bloom'
  const { className: own } = stylex.props(styles.glyph, colors[known])
  const moving = (to: keyof typeof movements) => stylex.props(isWorking && styles.moving, isWorking && movements[to])
  return (
    <svg aria-hidden="true" viewBox="-14 -14 28 28" {...rest} className={joinClassNames(own, className)}>
      {drawings[known](moving)}
    </svg>
  )
}

type Moving = (to: keyof typeof movements) => { readonly className?: string }

const drawings: Readonly<Record<Shape, (moving: Moving) => ReactNode>> = {
  orbit: moving => (
    <>
      <circle cx="3.5" r="6.5" fill={identityColorTokens.colorTextOrange} {...moving('left')} />
      <circle cx="-3.5" r="6.5" opacity="0.9" {...moving('right')} />
    </>
  ),
  rings: moving => (
    <g fill="none" stroke="currentColor" strokeWidth="2">
      <circle r="10" {...moving('shrink')} />
      <circle r="6.5" />
      <circle r="3" {...moving('grow')} />
    </g>
  ),
  sun: moving => (
    <>
      <circle r="4" {...moving('grow')} />
      <g {...moving('halfStep')}>
        {Array.from({ length: 8 }, (_, index) => {
          const angle = (index * Math.PI) / 4
          return <circle key={index} cx={8 * Math.cos(angle)} cy={8 * Math.sin(angle)} r="1.8" />
        })}
      </g>
    </>
  ),
  moon: moving => <path d="M-1.041 -9.946A10 10 0 1 0 9.383 3.457A8.5 8.5 0 0 1 -1.041 -9.946Z" {...moving('rock')} />,
  cluster: moving => (
    <g {...moving('third')}>
      <circle cy="-6" r="4.6" />
      <circle cx="5.196" cy="3" r="4.6" />
      <circle cx="-5.196" cy="3" r="4.6" />
    </g>
  ),
  bloom: moving => (
    <>
      <circle cy="-5.5" r="4.3" />
      <circle cy="5.5" r="4.3" />
      <g fill={colorTokens.backgroundIdentityTeal} opacity="0.9" {...moving('step')}>
        <circle cx="-5.5" r="4.3" />
        <circle cx="5.5" r="4.3" />
      </g>
    </>
  ),
}

const styles = stylex.create({
  glyph: { fill: 'currentColor', height: '100%', width: '100%' },
  moving: {
    animationDirection: 'alternate',
    animationDuration: motionTokens.durationPulse,
    animationIterationCount: 'infinite',
    animationTimingFunction: motionTokens.easingStandard,
    transformBox: 'fill-box',
    transformOrigin: 'center',
  },
})

const colors = stylex.create({
  orbit: { color: colorTokens.backgroundIdentityOrange },
  rings: { color: colorTokens.backgroundIdentityBlue },
  sun: { color: colorTokens.backgroundIdentityPink },
  moon: { color: colorTokens.backgroundIdentityAmber },
  cluster: { color: colorTokens.backgroundIdentityTeal },
  bloom: { color: colorTokens.backgroundIdentityBlue },
})

// As `transform`, since the browser moves parts of a drawing by `translate`, `scale` and `rotate` only frame by frame.
const left = stylex.keyframes({ to: { transform: 'translateX(-8%)' } })
const right = stylex.keyframes({ to: { transform: 'translateX(8%)' } })
const shrink = stylex.keyframes({ to: { transform: 'scale(0.9)' } })
const grow = stylex.keyframes({ to: { transform: 'scale(1.3)' } })
const rock = stylex.keyframes({ to: { transform: 'rotate(-18deg)' } })
const halfStep = stylex.keyframes({ to: { transform: 'rotate(22.5deg)' } })
const step = stylex.keyframes({ to: { transform: 'rotate(45deg)' } })
const third = stylex.keyframes({ to: { transform: 'rotate(60deg)' } })

const CALM = '@media (prefers-reduced-motion: reduce)'
const CALM_BY_CHOICE = ':is(.reduce-motion *)'
const movement = (name: string) => ({
  animationName: { default: name, [CALM]: 'none', [CALM_BY_CHOICE]: 'none' },
})
const movements = stylex.create({
  left: movement(left),
  right: movement(right),
  shrink: movement(shrink),
  grow: movement(grow),
  rock: movement(rock),
  halfStep: movement(halfStep),
  step: movement(step),
  third: movement(third),
})
