import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { colorTokens, dimensionTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { extent } from './chart-values.ts'

const WIDTH = 100
const HEIGHT = 24
/** Where the lowest value lies, and how far above it the highest. */
const FLOOR = 22
const RISE = 20

type SparklineProps = Omit<ComponentProps<'svg'>, 'values' | 'min' | 'max'> & {
  readonly values: readonly number[]
  /** What screen readers hear. */
  readonly label: string
  readonly variant?: 'line' | 'bars'
  readonly tone?: keyof typeof tones
  readonly min?: number
  readonly max?: number
}

/** A chart as large as a word. */
export function MwStackTraceSparkline(props: SparklineProps) {
  const { values, label, variant = 'line', tone = 'neutral', min, max, className, ...rest } = props
  const [lowest = 0, highest = 1] = extent(values)
  const [lower, upper] = [min ?? lowest, max ?? highest]
  const heights = values.map(value => {
    const held = Math.min(Math.max(value, lower), upper)
    return FLOOR - ((held - lower) / (upper - lower || 1)) * RISE
  })
  const { className: own } = stylex.props(styles.image, tones[tone])
  return (
    <svg
      role="img"
      aria-label={label}
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      preserveAspectRatio="none"
      {...rest}
      className={joinClassNames(own, className)}
    >
      {variant === 'line' ? <Line heights={heights} /> : <Bars heights={heights} />}
    </svg>
  )
}

type HeightsProps = { readonly heights: readonly number[] }

const Line = ({ heights }: HeightsProps) => {
  const step = heights.length > 1 ? WIDTH / (heights.length - 1) : 0
  const points = heights.map((height, index) => `${index * step},${height}`).join(' ')
  return <polyline points={points} vectorEffect="non-scaling-stroke" {...stylex.props(styles.line)} />
}

const Bars = ({ heights }: HeightsProps) => {
  const slot = WIDTH / heights.length
  return heights.map((height, index) => (
    <rect
      key={index}
      x={(index + 0.15) * slot}
      y={height}
      width={slot * 0.7}
      height={Math.max(1, HEIGHT - height)}
      rx={1}
      fill="currentColor"
    />
  ))
}

const styles = stylex.create({
  image: {
    display: 'inline-block',
    flexShrink: 0,
    height: dimensionTokens.heightMark,
    verticalAlign: 'middle',
    width: '4rem',
  },
  line: {
    fill: 'none',
    stroke: 'currentColor',
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
    strokeWidth: strokeTokens.widthOutline,
  },
})

const tones = stylex.create({
  neutral: { color: colorTokens.textMuted },
  success: { color: colorTokens.textSuccess },
  warning: { color: colorTokens.textWarning },
  destructive: { color: colorTokens.textDestructive },
  accent: { color: colorTokens.textAccent },
})
