import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import {
  ProgressIndicator,
  ProgressLabel,
  ProgressRoot,
  ProgressTrack,
  ProgressValue,
} from '#kit/controls/progress/progress-parts.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { colorTokens, motionTokens } from '../tokens/tokens.stylex.ts'
import { barStyles } from './bar-styles.ts'

/** How far something has come; without a value only that it goes on. */
export const Progress = ({ className, ...rest }: ComponentProps<typeof ProgressRoot>) => (
  <ProgressRoot {...rest} className={mergeClassName(root, className)} />
)

export const MwProgressLabel = ({ className, ...rest }: ComponentProps<typeof ProgressLabel>) => (
  <ProgressLabel {...rest} className={mergeClassName(label, className)} />
)

export const MwProgressValue = ({ className, ...rest }: ComponentProps<typeof ProgressValue>) => (
  <ProgressValue {...rest} className={mergeClassName(value, className)} />
)

export const MwProgressTrack = ({ className, ...rest }: ComponentProps<typeof ProgressTrack>) => (
  <ProgressTrack {...rest} className={mergeClassName(track, className)} />
)

export const MwProgressIndicator = ({ className, ...rest }: ComponentProps<typeof ProgressIndicator>) => (
  <ProgressIndicator {...rest} className={mergeClassName(indicator, className)} />
)

const SWEEPS = ':is([data-indeterminate]):not(.reduce-motion *)'
const CALM = '@media (prefers-reduced-motion: reduce)'

const sweep = stylex.keyframes({ from: { translate: '-100%' }, to: { translate: '350%' } })

const styles = stylex.create({
  indicator: {
    animationDuration: motionTokens.durationPulse,
    animationIterationCount: 'infinite',
    animationName: { default: 'none', [SWEEPS]: sweep, [CALM]: 'none' },
    animationTimingFunction: motionTokens.easingStandard,
    backgroundColor: {
      default: colorTokens.backgroundStrong,
      ':is([data-complete])': colorTokens.backgroundSuccess,
      '@media (forced-colors: active)': 'CanvasText',
    },
    transitionDuration: motionTokens.durationStandard,
    transitionProperty: 'width, background-color',
    transitionTimingFunction: motionTokens.easingStandard,
    // A known value has its width on the element.
    width: { default: '100%', [SWEEPS]: '40%', [CALM]: '100%' },
  },
})

const { className: root } = stylex.props(barStyles.root)
const { className: label } = stylex.props(barStyles.label)
const { className: value } = stylex.props(barStyles.value)
const { className: track } = stylex.props(barStyles.track)
const { className: indicator } = stylex.props(barStyles.indicator, styles.indicator)
