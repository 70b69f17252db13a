import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import {
  MeterIndicator,
  MeterLabel,
  MeterRoot,
  MeterTrack,
  MeterValue,
} from '#kit/controls/progress/progress-parts.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { colorTokens, motionTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { barStyles } from './bar-styles.ts'

/** How much there is of something, or how much of it is used. */
export const Meter = styled(MeterRoot, () => stylex.props(barStyles.root))

export const MwMeterLabel = styled(MeterLabel, () => stylex.props(barStyles.label))

export const MwMeterValue = styled(MeterValue, () => stylex.props(barStyles.value))

export const MwMeterTrack = styled(MeterTrack, () => stylex.props(barStyles.track))

type IndicatorProps = ComponentProps<typeof MeterIndicator> & { readonly tone?: keyof typeof tones }

export function MwMeterIndicator({ tone, className, ...rest }: IndicatorProps) {
  const { className: own } = stylex.props(barStyles.indicator, styles.indicator, tone && tones[tone])
  return <MeterIndicator {...rest} className={mergeClassName(own, className)} />
}

/** A threshold on the track; the caller moves it by its `insetInlineStart`. */
export const MwMeterMark = styled('span', () => stylex.props(styles.mark), { 'aria-hidden': 'true' })

/** Set while what is measured is above the threshold. */
const ACTIVE = ':is([data-active])'
const FORCED = '@media (forced-colors: active)'

const styles = stylex.create({
  indicator: {
    backgroundColor: {
      default: colorTokens.backgroundStrong,
      [ACTIVE]: colorTokens.backgroundPresence,
      [FORCED]: 'CanvasText',
    },
    transitionDuration: motionTokens.durationExit,
    transitionProperty: 'width, background-color',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  mark: {
    backgroundColor: { default: colorTokens.backgroundInverse, [FORCED]: 'Highlight' },
    insetBlock: 0,
    insetInlineStart: 0,
    position: 'absolute',
    width: strokeTokens.widthOutline,
  },
})

const tones = stylex.create({
  warning: {
    backgroundColor: {
      default: colorTokens.backgroundWarning,
      [ACTIVE]: colorTokens.backgroundPresence,
      [FORCED]: 'CanvasText',
    },
  },
  destructive: {
    backgroundColor: {
      default: colorTokens.backgroundDestructive,
      [ACTIVE]: colorTokens.backgroundPresence,
      [FORCED]: 'CanvasText',
    },
  },
})
