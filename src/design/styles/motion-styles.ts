import * as stylex from '@stylexjs/stylex'
import { motionTokens } from '../tokens/tokens.stylex.ts'

/** While a part enters or leaves. */
const AWAY = ':is([data-starting-style], [data-ending-style])'

const fade = {
  opacity: { default: 1, [AWAY]: 0 },
  transitionDuration: { default: motionTokens.durationFast, [AWAY]: motionTokens.durationExit },
  transitionProperty: 'opacity',
  transitionTimingFunction: { default: motionTokens.easingStandard, [AWAY]: motionTokens.easingExit },
}

/** How surfaces enter and leave. */
export const motionStyles = stylex.create({
  fade,
  scale: {
    ...fade,
    transform: { default: 'none', [AWAY]: `scale(${motionTokens.scaleEnter})` },
    transformOrigin: 'var(--transform-origin, center)',
    transitionProperty: 'opacity, transform',
  },
  /** For a surface with a transition of its own. */
  rise: {
    opacity: { default: 1, [AWAY]: 0 },
    transform: 'none',
    translate: { default: 'none', [AWAY]: `0 ${motionTokens.offsetRise}` },
  },
})

// Chromium turns a picture without the page's help only by its `transform`, not by `rotate`.
const turn = stylex.keyframes({ to: { transform: 'rotate(1turn)' } })

/** Turns for as long as it is shown, also for people who want less motion: it says that something is under way. */
export const spinning = stylex.create({
  glyph: {
    animationDuration: motionTokens.durationSpin,
    animationIterationCount: 'infinite',
    animationName: turn,
    animationTimingFunction: 'linear',
  },
}).glyph
