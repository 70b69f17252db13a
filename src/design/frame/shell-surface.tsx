import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { cornerStyles } from '../styles/corner-styles.ts'
import { hairlines } from '../styles/hairlines.ts'
import { gradientTokens, materialTokens, shadowTokens } from '../tokens/component-tokens.stylex.ts'
import { colorTokens, cornerTokens, spaceTokens } from '../tokens/tokens.stylex.ts'

type SurfaceProps = ComponentProps<'div'> & {
  readonly tint?: keyof typeof washes
  readonly grain?: boolean
  /** It fills the window, which draws the edge. */
  readonly flush?: boolean
}

/** The window's surface: a material that what lies behind shines through. */
export function MwShellSurface({ tint, grain, flush, className, children, ...rest }: SurfaceProps) {
  const { className: own } = stylex.props(
    hairlines.around,
    styles.surface,
    cornerStyles.handleInset,
    flush && styles.flush,
  )
  return (
    <div {...rest} data-tint={tint} className={joinClassNames(own, className)}>
      <div aria-hidden="true" {...stylex.props(styles.layer, styles.material)} />
      {tint && <div aria-hidden="true" {...stylex.props(styles.layer, washes[tint])} />}
      {grain && <div aria-hidden="true" {...stylex.props(styles.layer, styles.grain)} />}
      {children}
    </div>
  )
}

const NARROW = '@media (max-width: 48rem)'
const PLAIN = '@media (prefers-reduced-transparency: reduce), (prefers-contrast: more), (forced-colors: active)'

const styles = stylex.create({
  surface: {
    '--mw-split-handle-gap': { default: spaceTokens.size1_5, [NARROW]: '0px' },
    borderRadius: cornerTokens.cornerWindow,
    boxShadow: shadowTokens.elevationLarge,
    height: '100%',
    isolation: 'isolate',
    minHeight: 0,
    minWidth: 0,
    overflow: 'hidden',
    padding: spaceTokens.size1_5,
    position: 'relative',
  },
  flush: { '--mw-base-border': '0px', borderRadius: 0, borderStyle: 'none', boxShadow: 'none' },
  layer: { borderRadius: 'inherit', inset: 0, pointerEvents: 'none', position: 'absolute', zIndex: -1 },
  material: { backdropFilter: materialTokens.filterBase, backgroundColor: materialTokens.surfaceBase },
  grain: {
    backgroundImage: { default: gradientTokens.backgroundGrain, [PLAIN]: 'none' },
    mixBlendMode: 'overlay',
  },
})

const wash = (color: string) => ({ backgroundColor: { default: color, [PLAIN]: 'transparent' } })
const washes = stylex.create({
  amber: wash(colorTokens.backgroundTintAmber),
  teal: wash(colorTokens.backgroundTintTeal),
  blue: wash(colorTokens.backgroundTintBlue),
  pink: wash(colorTokens.backgroundTintPink),
})
