import * as stylex from '@stylexjs/stylex'
import type { CSSProperties } from 'react'
import { joinClassNames } from '#design/styles/class-names.ts'
import { colorTokens, cornerTokens, dimensionTokens, iconSizeTokens } from '#design/tokens/tokens.stylex.ts'
import { type Brand, brandStyle, makerBrand } from './model-makers.ts'

type ProviderMarkProps = {
  /** A maker or a gateway, as ids of models name it. */
  readonly provider: string
  /** A logo in its colours, the same shape in the colour of the text, or a logo on a tile. */
  readonly variant?: 'logo' | 'mark' | 'tile'
  /** Without it the mark is there for the eye only. */
  readonly label?: string
  readonly small?: boolean
  readonly className?: string
}

/** Says who makes a model. */
export function ProviderMark({ provider, variant = 'logo', label, small = false, className }: ProviderMarkProps) {
  const brand = makerBrand(provider)
  const isTile = variant === 'tile'
  const { className: own } = stylex.props(
    styles.box,
    small && styles.small,
    isTile && styles.tile,
    isTile && (brand.color ? styles.coloredTile : styles.plainTile),
  )
  return (
    <span
      {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
      data-slot="provider-icon"
      data-provider={provider}
      className={joinClassNames(own, className)}
      style={isTile ? brandStyle(provider) : undefined}
    >
      <BrandGlyph brand={variant === 'mark' ? plain(brand) : brand} fit={isTile ? 'inset' : 'full'} />
    </span>
  )
}

/** Only the shape, in the colour of the text. */
const plain = ({ label, art, mark }: Brand): Brand => ({ label, ...(mark ? { mark } : { art }) })

type BrandGlyphProps = { readonly brand: Brand; readonly fit: 'full' | 'inset' }

function BrandGlyph({ brand, fit }: BrandGlyphProps) {
  const { label, color, art, mark, tinted, monogram } = brand
  const inset = fit === 'inset' && styles.inset
  if (art) return <img src={art} alt="" draggable={false} {...stylex.props(styles.glyph, inset)} />
  if (mark) {
    const maskImage = `url("${mark}")`
    const style: CSSProperties = { maskImage, ...(tinted && color && { backgroundColor: color }) }
    return <span className={stylex.props(styles.glyph, styles.shape, inset).className} style={style} />
  }
  return (
    <span
      className={
        stylex.props(styles.letters, monogram !== undefined && styles.monogram, inset && styles.insetLetters).className
      }
      style={{ color }}
    >
      {monogram ?? label.charAt(0).toUpperCase()}
    </span>
  )
}

const styles = stylex.create({
  box: {
    alignItems: 'center',
    containerType: 'size',
    display: 'inline-flex',
    flexShrink: 0,
    height: '1em',
    justifyContent: 'center',
    verticalAlign: '-0.125em',
    width: '1em',
  },
  small: { height: iconSizeTokens.sizeWidthSmall, width: iconSizeTokens.sizeWidthSmall },
  tile: {
    borderRadius: cornerTokens.cornerMedium,
    height: dimensionTokens.heightLarge,
    width: dimensionTokens.heightLarge,
  },
  coloredTile: { backgroundColor: 'color-mix(in oklab, var(--brand) 14%, transparent)' },
  plainTile: { backgroundColor: colorTokens.backgroundNeutralTint },
  glyph: { display: 'block', height: '100%', objectFit: 'contain', width: '100%' },
  inset: { height: '60%', width: '60%' },
  shape: {
    backgroundColor: 'currentColor',
    forcedColorAdjust: 'none',
    maskPosition: 'center',
    maskRepeat: 'no-repeat',
    maskSize: 'contain',
  },
  letters: { fontSize: '80cqh', fontWeight: 700, letterSpacing: 0, lineHeight: 1, whiteSpace: 'nowrap' },
  monogram: { fontSize: '62cqh' },
  insetLetters: { fontSize: '46cqh' },
})
