import * as stylex from '@stylexjs/stylex'
import { joinClassNames } from '../styles/class-names.ts'
import { cornerTokens, iconSizeTokens, opacityTokens } from '../tokens/tokens.stylex.ts'
import { cellAnimation, delaysOf, type LoaderSpeed, pausedCell, speedStyle } from './loader-animation.ts'

type GenerativeLoaderProps = LoaderSpeed & {
  readonly variant?: keyof typeof variants
  readonly size?: keyof typeof sizes
  /** What screen readers hear; without one they skip it. */
  readonly label?: string
  readonly className?: string
}

/** In place of an icon: a bot is thinking, or a step is running. */
export function GenerativeLoader(props: GenerativeLoaderProps) {
  const { variant = 'matrix', size = 'medium', speed, paused = false, label, className } = props
  const { grid, cell, delays } = variants[variant]
  const { className: own } = stylex.props(styles.root, sizes[size])
  const { className: drawn } = stylex.props(cellAnimation, cell, paused && pausedCell)
  return (
    <span
      {...(label === undefined ? { 'aria-hidden': 'true' } : { role: 'status', 'aria-label': label })}
      data-slot="generative-loader"
      data-variant={variant}
      data-paused={paused}
      className={joinClassNames(own, className)}
      style={speedStyle(speed)}
    >
      <span aria-hidden="true" {...stylex.props(styles.grid, grid)}>
        {delays.map((delay, index) => (
          <i key={index} className={drawn} style={delay} />
        ))}
      </span>
    </span>
  )
}

const CALM = '@media (prefers-reduced-motion: reduce)'
const CALM_BY_CHOICE = ':is(.reduce-motion *)'

const pulse = stylex.keyframes({
  '0%, 100%': { opacity: opacityTokens.tintRest, scale: 0.42 },
  '48%': { opacity: 1, scale: 0.84 },
})
const drift = stylex.keyframes({
  '0%, 100%': { borderRadius: '50%', opacity: opacityTokens.tintFaint, scale: 0.42, translate: '-22% -22%' },
  '42%': { borderRadius: '12%', opacity: 1, scale: 0.86, translate: '0 0' },
  '72%': { borderRadius: '35%', opacity: opacityTokens.contentDisabled, scale: 0.62, translate: '20% 20%' },
})

const cellOf = (animation: string) => ({
  animationName: { default: animation, [CALM]: 'none', [CALM_BY_CHOICE]: 'none' },
  opacity: opacityTokens.contentFaded,
  scale: 0.72,
})

const styles = stylex.create({
  root: { display: 'inline-grid', flexShrink: 0, lineHeight: 1, verticalAlign: 'middle' },
  grid: { display: 'grid', height: '100%', width: '100%' },
  matrix: { gridTemplateColumns: 'repeat(5, 1fr)', gridTemplateRows: 'repeat(5, 1fr)' },
  matrixCell: { ...cellOf(pulse), borderRadius: cornerTokens.cornerSmall },
  drift: {
    gridTemplateColumns: 'repeat(4, 1fr)',
    gridTemplateRows: 'repeat(4, 1fr)',
    rotate: '45deg',
    scale: 0.76,
  },
  driftCell: cellOf(drift),
})

const square = (width: string) => ({ height: width, width })
const sizes = stylex.create({
  small: square(iconSizeTokens.sizeWidthSmall),
  medium: square(iconSizeTokens.sizeWidthMedium),
  large: square(iconSizeTokens.sizeWidthLarge),
  inline: square(iconSizeTokens.sizeWidthInline),
})

const variants = {
  matrix: {
    grid: styles.matrix,
    cell: styles.matrixCell,
    delays: delaysOf(5, (column, row, index) => (Math.abs(column - 2) + Math.abs(row - 2)) * -0.13 - index * 0.008),
  },
  'pixel-drift': {
    grid: styles.drift,
    cell: styles.driftCell,
    delays: delaysOf(4, (column, row) => (column + row) * -0.1),
  },
}
