import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { TooltipContent } from '#kit/overlays/tooltip/tooltip-parts.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { motionStyles } from '../styles/motion-styles.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

/** Pixels between a trigger and its popup. */
const SIDE_OFFSET = 6

export const MwTooltipContent = (props: ComponentProps<typeof TooltipContent>) => (
  <TooltipContent sideOffset={SIDE_OFFSET} {...props} className={mergeClassName(own, props.className)} />
)

const styles = stylex.create({
  tooltip: {
    '--mw-keyboard-key-color': 'currentColor',
    backgroundColor: colorTokens.backgroundTooltip,
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    color: colorTokens.textOnTooltip,
    maxWidth: `min(${dimensionTokens.widthTooltipMaximum}, var(--available-width))`,
    overflowWrap: 'anywhere',
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size2,
    // From one tooltip to the next of a group there is no delay, so there is no motion either.
    transitionProperty: { default: 'opacity, transform', '[data-instant]': 'none' },
  },
})

const { className: own } = stylex.props(typography.metadata, motionStyles.scale, styles.tooltip)
