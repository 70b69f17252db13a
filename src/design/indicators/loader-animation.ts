import * as stylex from '@stylexjs/stylex'
import type { CSSProperties } from 'react'
import { motionTokens } from '../tokens/tokens.stylex.ts'

export type LoaderSpeed = {
  /** How many times as fast as usual. */
  readonly speed?: number
  readonly paused?: boolean
}

const styles = stylex.create({
  cell: {
    animationDelay: 'calc(var(--mw-loader-delay) / var(--mw-loader-speed, 1))',
    animationDuration: `calc(${motionTokens.durationPulse} * var(--mw-motion-scale, 1) / var(--mw-loader-speed, 1))`,
    animationIterationCount: 'infinite',
    animationTimingFunction: motionTokens.easingStandard,
    backgroundColor: 'currentColor',
  },
  paused: { animationPlayState: 'paused' },
})

export const cellAnimation = styles.cell
export const pausedCell = styles.paused

/** On the element that holds the cells. */
export const speedStyle = (speed = 1): CSSProperties | undefined =>
  speed > 0 && speed !== 1 && Number.isFinite(speed) ? ({ '--mw-loader-speed': speed } as CSSProperties) : undefined

/** Where in its cycle each cell of a grid stands, so that they pulse as a wave from the first frame on. */
export const delaysOf = (columns: number, delayAt: (column: number, row: number, index: number) => number) =>
  Array.from({ length: columns * columns }, (_, index): CSSProperties => {
    const seconds = delayAt(index % columns, Math.floor(index / columns), index)
    return { '--mw-loader-delay': `${seconds.toFixed(3)}s` } as CSSProperties
  })
