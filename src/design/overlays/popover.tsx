import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { PopoverContent, PopoverDescription, PopoverTitle } from '#kit/overlays/popover/popover-parts.tsx'
import type { InitialFocusChoice } from '#kit/overlays/popup/press-trigger.ts'
import type { FinalFocus } from '#kit/overlays/popup/focus/return-focus.ts'
import { mergeClassName } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { surfaceStyles } from '../styles/surface-styles.ts'
import { colorTokens, dimensionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { textTrim } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'

/** Pixels between a trigger and its popup. */
const SIDE_OFFSET = 6

type PopoverContentProps = ComponentProps<typeof PopoverContent> & {
  /** For content that draws its own spacing. */
  readonly flush?: boolean
  /** For long content: it scrolls before it fills the window. */
  readonly tall?: boolean
  readonly initialFocus?: InitialFocusChoice
  readonly finalFocus?: FinalFocus
}

export function MwPopoverContent(props: PopoverContentProps) {
  const { sideOffset = SIDE_OFFSET, flush = false, tall = false, className, ...rest } = props
  const { className: own } = stylex.props(
    surfaceStyles.popup,
    typography.navigation,
    styles.content,
    flush && styles.flush,
    tall && styles.tall,
  )
  return <PopoverContent {...rest} sideOffset={sideOffset} className={mergeClassName(own, className)} />
}

export const MwPopoverTitle = styled(PopoverTitle, () => stylex.props(typography.title, styles.title, textTrim.trim))

export const MwPopoverDescription = styled(PopoverDescription, () =>
  stylex.props(typography.navigation, styles.description, textTrim.trim),
)

export const MwPopoverBody = styled('div', () => stylex.props(styles.body))

const styles = stylex.create({
  content: {
    display: 'grid',
    gap: spaceTokens.size3,
    gridTemplateColumns: 'minmax(0, 1fr)',
    maxHeight: 'var(--available-height)',
    maxWidth: 'var(--available-width)',
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: spaceTokens.size4,
    width: dimensionTokens.widthPopover,
  },
  flush: { gap: 0, padding: 0 },
  tall: { maxHeight: `min(${dimensionTokens.heightPopupMaximum}, var(--available-height))` },
  title: { margin: 0 },
  description: { color: colorTokens.textMuted, margin: 0 },
  body: { display: 'grid', gap: spaceTokens.size3, paddingBlockEnd: { default: spaceTokens.size1, ':last-child': 0 } },
})
