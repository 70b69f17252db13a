import * as stylex from '@stylexjs/stylex'
import { joinClassNames } from '#design/styles/class-names.ts'
import { colorTokens, cornerTokens, dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { brandForUrl, connectorBrandStyle } from './connector-brands.ts'

type ConnectorIconProps = {
  readonly url: string
  readonly name: string
  /** The address of a picture, for services without a mark here. */
  readonly icon?: string
  readonly size?: keyof typeof sizes
  readonly className?: string
}

/** The mark of the service behind a link, else the first letter of its name. */
export function ConnectorIcon({ url, name, icon, size = 'md', className }: ConnectorIconProps) {
  const brand = brandForUrl(url)
  const isFilled = brand?.mark !== undefined && brand.color !== undefined
  const { className: own } = stylex.props(
    styles.box,
    sizes[size],
    brand === undefined && styles.unknown,
    isFilled && styles.filled,
  )
  return (
    <span
      aria-hidden="true"
      data-slot="connector-icon"
      data-brand={brand?.key}
      className={joinClassNames(own, className)}
      style={isFilled ? connectorBrandStyle(url) : undefined}
    >
      <Drawing mark={brand?.mark} art={brand?.art ?? icon} letter={name.trim().charAt(0).toUpperCase() || '?'} />
    </span>
  )
}

type DrawingProps = { readonly mark?: string; readonly art?: string; readonly letter: string }

function Drawing({ mark, art, letter }: DrawingProps) {
  if (mark) return <span {...stylex.props(styles.shape)} style={{ maskImage: `url("${mark}")` }} />
  if (art) return <img src={art} alt="" draggable={false} {...stylex.props(styles.picture)} />
  return letter
}

const styles = stylex.create({
  box: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundContent,
    borderRadius: cornerTokens.cornerMedium,
    boxShadow: `inset 0 0 0 1px ${colorTokens.borderDefault}`,
    color: colorTokens.textDefault,
    containerType: 'size',
    display: 'inline-flex',
    flexShrink: 0,
    fontWeight: 600,
    justifyContent: 'center',
    lineHeight: 1,
    overflow: 'hidden',
    userSelect: 'none',
  },
  unknown: { color: colorTokens.textMuted },
  filled: { backgroundColor: 'var(--brand)', boxShadow: 'none', color: 'var(--brand-on)' },
  shape: {
    backgroundColor: 'currentColor',
    forcedColorAdjust: 'none',
    height: '60%',
    maskPosition: 'center',
    maskRepeat: 'no-repeat',
    maskSize: 'contain',
    width: '60%',
  },
  picture: { height: '70%', objectFit: 'contain', width: '70%' },
})

const square = (side: string) => ({ height: side, width: side })
const sizes = stylex.create({
  sm: square(dimensionTokens.heightExtraSmall),
  md: square(dimensionTokens.heightMedium),
  lg: square(dimensionTokens.heightLarge),
})
