import * as stylex from '@stylexjs/stylex'
import { motionTokens } from '../tokens/tokens.stylex.ts'

const appear = stylex.keyframes({ from: { opacity: 0 } })
const rise = stylex.keyframes({ from: { opacity: 0, translate: `0 ${motionTokens.offsetRise}` } })
const nudge = stylex.keyframes({ from: { opacity: 0, translate: `0 ${motionTokens.offsetNudge}` } })
const grow = stylex.keyframes({ from: { opacity: 0, scale: motionTokens.scaleEnter } })
const slideFromLeft = stylex.keyframes({ from: { opacity: 0, translate: `calc(${motionTokens.offsetRise} * -1)` } })
const slideFromRight = stylex.keyframes({ from: { opacity: 0, translate: motionTokens.offsetRise } })

const entrance = (name: string) => ({
  animationDuration: motionTokens.durationStandard,
  animationFillMode: 'backwards',
  animationName: name,
  animationTimingFunction: motionTokens.easingStandard,
})

/** How what is new on a page comes in. What also leaves in motion is put into a `Presence`. */
export const entrances = stylex.create({
  fade: entrance(appear),
  /** Cards and other things of some size. */
  rise: entrance(rise),
  /** Content that takes the place of other content. */
  nudge: entrance(nudge),
  scaleIn: entrance(grow),
  /** Rows, from where they begin. */
  side: { ...entrance(slideFromLeft), animationName: { default: slideFromLeft, ':is(:dir(rtl))': slideFromRight } },
})

const delays = stylex.create({
  steps: (count: number) => ({ animationDelay: `calc(${motionTokens.durationStagger} * ${count})` }),
})

/** Lets an entrance wait, so that things come in one after another: `stylex.props(entrances.rise, afterSteps(index))`. */
export const afterSteps = (count: number) => delays.steps(count)
