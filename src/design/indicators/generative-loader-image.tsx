import * as stylex from '@stylexjs/stylex'
import { joinClassNames } from '../styles/class-names.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  opacityTokens,
  spaceTokens,
} from '../tokens/tokens.stylex.ts'
import { cellAnimation, delaysOf, type LoaderSpeed, pausedCell, speedStyle } from './loader-animation.ts'

type GenerativeLoaderImageProps = LoaderSpeed & {
  readonly variant?: keyof typeof delays
  readonly size?: keyof typeof sizes
  readonly shape?: keyof typeof shapes
  readonly label?: string
  readonly className?: string
}

/** Stands in for an image that is being made. */
export function MwGenerativeLoaderImage(props: GenerativeLoaderImageProps) {
  const { variant = 'pixel-grid', size = 'medium', shape = 'rounded', label = 'Loading image', ...rest } = props
  const { speed, paused = false, className } = rest
  const { className: own } = stylex.props(styles.root, sizes[size], shapes[shape])
  const { className: cell } = stylex.props(cellAnimation, styles.cell, paused && pausedCell)
  return (
    <span
      role="status"
      aria-label={label}
      data-slot="generative-loader-image"
      data-variant={variant}
      data-paused={paused}
      className={joinClassNames(own, className)}
      style={speedStyle(speed)}
    >
      <span aria-hidden="true" {...stylex.props(styles.grid)}>
        {delays[variant].map((delay, index) => (
          <i key={index} className={cell} style={delay} />
        ))}
      </span>
    </span>
  )
}

const CALM = '@media (prefers-reduced-motion: reduce)'
const CALM_BY_CHOICE = ':is(.reduce-motion *)'

const pulse = stylex.keyframes({
  '0%, 14%, 100%': { opacity: opacityTokens.tintFaint, scale: 0.84 },
  '46%, 72%': { opacity: opacityTokens.contentFaded, scale: 1 },
})

const styles = stylex.create({
  root: {
    backgroundColor: colorTokens.backgroundNeutralTintFaint,
    color: colorTokens.textMuted,
    display: 'inline-grid',
    flexShrink: 0,
    lineHeight: 1,
    overflow: 'hidden',
  },
  grid: {
    boxSizing: 'border-box',
    display: 'grid',
    gap: spaceTokens.size0_5,
    gridTemplateColumns: 'repeat(4, minmax(0, 1fr))',
    gridTemplateRows: 'repeat(4, minmax(0, 1fr))',
    height: '100%',
    padding: spaceTokens.size2,
    width: '100%',
  },
  cell: {
    // An image takes its time.
    animationDuration: `calc(${motionTokens.durationPulse} * 1.4 * var(--mw-motion-scale, 1) / var(--mw-loader-speed, 1))`,
    animationName: { default: pulse, [CALM]: 'none', [CALM_BY_CHOICE]: 'none' },
    borderRadius: cornerTokens.cornerSmall,
    opacity: opacityTokens.tintRest,
  },
})

const square = (width: string) => ({ height: width, width })
const sizes = stylex.create({
  small: square(dimensionTokens.dimensionSpecimenSmall),
  medium: square(dimensionTokens.dimensionSpecimen),
  large: square(dimensionTokens.dimensionSpecimenLarge),
  fill: { ...square('100%'), display: 'grid' },
})

const shapes = stylex.create({ rounded: { borderRadius: cornerTokens.cornerMedium }, square: { borderRadius: 0 } })

const delays = {
  'pixel-grid': delaysOf(4, (column, row) => (column + row - 6) * 0.09),
  tiles: delaysOf(4, (column, row) => (Math.abs(column - 1.5) + Math.abs(row - 1.5) - 4) * 0.12),
}
