import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { lateValue } from '#src/lib/late-value.ts'
import { joinClassNames } from '../styles/class-names.ts'
import { glyphs } from './glyphs.ts'
import { iconSizeTokens } from '../tokens/tokens.stylex.ts'

export type IconName = keyof typeof glyphs

export type MwIconProps = Omit<ComponentProps<'svg'>, 'name'> & {
  readonly name: IconName
  readonly size?: keyof typeof sizes
  readonly weight?: 'regular' | 'bold' | 'fill'
}

/** Names also come from bots, which may send one that we don't have: it draws nothing. */
export const isIconName = (name: string): name is IconName => Object.hasOwn(glyphs, name)

export function MwIcon({ name, size = 'medium', weight = 'regular', className, ...rest }: MwIconProps) {
  if (!isIconName(name)) return null
  const { className: own } = stylex.props(styles.icon, sizes[size])
  return (
    <svg
      viewBox="0 0 256 256"
      fill="currentColor"
      aria-hidden="true"
      {...rest}
      className={joinClassNames(own, className)}
    >
      {weight === 'regular' ? <path d={glyphs[name]} /> : <HeavyPath name={name} weight={weight} />}
    </svg>
  )
}

/** Few icons are heavy, so their drawings come late; until then the usual ones stand in. */
const useHeavyGlyphs = lateValue(async () => (await import('./heavy-glyphs.ts')).heavyGlyphs)

function HeavyPath({ name, weight }: { readonly name: IconName; readonly weight: 'bold' | 'fill' }) {
  return <path d={useHeavyGlyphs()?.[name][weight] ?? glyphs[name]} />
}

/** What callouts and banners of a tone show. */
export const toneIcons = {
  success: 'checkCircle',
  warning: 'warning',
  destructive: 'alert',
  information: 'idea',
} as const satisfies Record<string, IconName>

const styles = stylex.create({ icon: { flexShrink: 0 } })

const sizes = stylex.create({
  small: { height: iconSizeTokens.sizeWidthSmall, width: iconSizeTokens.sizeWidthSmall },
  medium: { height: iconSizeTokens.sizeWidthMedium, width: iconSizeTokens.sizeWidthMedium },
  large: { height: iconSizeTokens.sizeWidthLarge, width: iconSizeTokens.sizeWidthLarge },
  inline: { height: iconSizeTokens.sizeWidthInline, verticalAlign: '-0.125em', width: iconSizeTokens.sizeWidthInline },
})
