import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, CSSProperties } from 'react'
import { type IconName, MwIcon, type MwIconProps } from '#design/icons/icon.tsx'
import { entrances } from '#design/motion/entrances.ts'
import { joinClassNames } from '#design/styles/class-names.ts'
import { iconSizeTokens } from '#design/tokens/tokens.stylex.ts'
import { lateValue } from '#src/lib/late-value.ts'
import { markColorText } from './mark-colors.ts'
import type { MarkIconKey } from './mark-icons.ts'
import type { PlaceMark } from './place-mark.ts'

type MarkIconProps = Pick<MwIconProps, 'className' | 'style'> & {
  readonly mark: PlaceMark | undefined
  /** Stands in where no icon was chosen. */
  readonly fallback: IconName
}

/** How a place is marked. */
export function MarkIcon({ mark, fallback, className, style }: MarkIconProps) {
  const color = markColorText(mark?.color)
  const colored: CSSProperties | undefined = color ? { color, ...style } : style
  if (!mark?.icon) {
    return <MwIcon name={fallback} data-color={mark?.color} className={className} style={colored} />
  }
  const { className: own } = stylex.props(entrances.scaleIn)
  return (
    <MarkGlyph
      // A changed one comes in like a new one.
      key={`${mark.icon} ${mark.color}`}
      icon={mark.icon}
      data-mark={mark.icon}
      data-color={mark.color ?? ''}
      className={joinClassNames(own, className)}
      style={colored}
    />
  )
}

/** Their drawings are many and come late. */
const useMarkGlyphs = lateValue(async () => (await import('./mark-glyphs.ts')).markGlyphs)

export function MarkGlyph({ icon, className, ...rest }: ComponentProps<'svg'> & { readonly icon: MarkIconKey }) {
  const { className: own } = stylex.props(styles.glyph)
  return (
    <svg viewBox="0 0 256 256" fill="currentColor" aria-hidden {...rest} className={joinClassNames(own, className)}>
      <path d={useMarkGlyphs()?.[icon]} />
    </svg>
  )
}

const styles = stylex.create({
  glyph: { flexShrink: 0, height: iconSizeTokens.sizeWidthMedium, width: iconSizeTokens.sizeWidthMedium },
})
