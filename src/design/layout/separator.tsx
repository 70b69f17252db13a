import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { SeparatorRoot } from '#kit/text-entry/separator.ts'
import { mergeClassName } from '../styles/class-names.ts'
import { colorTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

type SeparatorProps = ComponentProps<typeof SeparatorRoot> & { readonly orientation?: keyof typeof orientations }

/** A line between things. */
export function Separator({ orientation = 'horizontal', className, ...rest }: SeparatorProps) {
  const { className: own } = stylex.props(styles.line, orientations[orientation])
  return <SeparatorRoot {...rest} orientation={orientation} className={mergeClassName(own, className)} />
}

const styles = stylex.create({
  line: {
    backgroundColor: { default: colorTokens.borderDefault, '@media (forced-colors: active)': 'CanvasText' },
    borderStyle: 'none',
    flexShrink: 0,
  },
})

const orientations = stylex.create({
  horizontal: { height: strokeTokens.widthHairline, width: '100%' },
  vertical: { alignSelf: 'stretch', width: strokeTokens.widthHairline },
})
