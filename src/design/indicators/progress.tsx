import * as stylex from '@stylexjs/stylex'
import {
  ProgressIndicator,
  ProgressLabel,
  ProgressRoot,
  ProgressTrack,
  ProgressValue,
} from '#kit/controls/progress/progress-parts.tsx'
import { styled } from '../styles/styled.tsx'
import { colorTokens, motionTokens } from '../tokens/tokens.stylex.ts'
import { barStyles } from './bar-styles.ts'

/** How far something has come; without a value only that it goes on. */
export const Progress = styled(ProgressRoot, () => stylex.props(barStyles.root))

export const MwProgressLabel = styled(ProgressLabel, () => stylex.props(barStyles.label))

export const MwProgressValue = styled(ProgressValue, () => stylex.props(barStyles.value))

export const MwProgressTrack = styled(ProgressTrack, () => stylex.props(barStyles.track))

export const MwProgressIndicator = styled(ProgressIndicator, () => stylex.props(barStyles.indicator, styles.indicator))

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
