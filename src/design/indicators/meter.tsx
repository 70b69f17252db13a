import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import {
  MeterIndicator,
  MeterLabel,
  MeterRoot,
  MeterTrack,
  MeterValue,
} from '#kit/controls/progress/progress-parts.tsx'
import { joinClassNames, mergeClassName } from '../styles/class-names.ts'
import { colorTokens, motionTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { barStyles } from './bar-styles.ts'

/** How much there is of something, or how much of it is used. */
export const Meter = ({ className, ...rest }: ComponentProps<typeof MeterRoot>) => (
  <MeterRoot {...rest} className={mergeClassName(root, className)} />
)

export const MwMeterLabel = ({ className, ...rest }: ComponentProps<typeof MeterLabel>) => (
  <MeterLabel {...rest} className={mergeClassName(label, className)} />
)

export const MwMeterValue = ({ className, ...rest }: ComponentProps<typeof MeterValue>) => (
  <MeterValue {...rest} className={mergeClassName(value, className)} />
)

export const MwMeterTrack = ({ className, ...rest }: ComponentProps<typeof MeterTrack>) => (
  <MeterTrack {...rest} className={mergeClassName(track, className)} />
)

type IndicatorProps = ComponentProps<typeof MeterIndicator> & { readonly tone?: keyof typeof tones }

export function MwMeterIndicator({ tone, className, ...rest }: IndicatorProps) {
  const { className: own } = stylex.props(barStyles.indicator, styles.indicator, tone && tones[tone])
  return <MeterIndicator {...rest} className={mergeClassName(own, className)} />
}

/** A threshold on the track; the caller moves it by its `insetInlineStart`. */
export const MwMeterMark = ({ className, ...rest }: ComponentProps<'span'>) => (
  <span aria-hidden="true" {...rest} className={joinClassNames(mark, className)} />
)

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

const { className: root } = stylex.props(barStyles.root)
const { className: label } = stylex.props(barStyles.label)
const { className: value } = stylex.props(barStyles.value)
const { className: track } = stylex.props(barStyles.track)
const { className: mark } = stylex.props(styles.mark)
