import * as stylex from '@stylexjs/stylex'
import { cardMarker } from '../tokens/markers.stylex.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  opacityTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'

const ENABLED = ':not(:disabled, [data-disabled]:not([data-disabled="false"]))'
const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]))'
const HOVERED = `:is(:hover, [data-preview~="hover"]):not([data-pressed])${ENABLED}`
const ON = ':is([data-pressed])'
const DOWN = `:is(:active, [data-preview~="active"])${ENABLED}`

export const styles = stylex.create({
  toggle: {
    WebkitTapHighlightColor: 'transparent',
    alignItems: 'center',
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    cursor: { default: 'pointer', [DISABLED]: 'not-allowed' },
    display: 'inline-flex',
    flexShrink: 0,
    gap: spaceTokens.size2,
    justifyContent: 'center',
    margin: 0,
    opacity: { default: 1, [DISABLED]: opacityTokens.contentDisabled },
    paddingBlock: 0,
    position: { default: null, [stylex.when.ancestor(':has([data-slot="card-trigger"])', cardMarker)]: 'relative' },
    scale: { default: 'none', [DOWN]: 0.94 },
    transitionDuration: {
      default: `${motionTokens.durationFast}, ${motionTokens.durationFast}, ${motionTokens.durationFast}, ${motionTokens.durationEmphasis}`,
      [DOWN]: motionTokens.durationFast,
    },
    transitionProperty: 'background-color, border-color, color, scale',
    transitionTimingFunction: {
      default: `${motionTokens.easingStandard}, ${motionTokens.easingStandard}, ${motionTokens.easingStandard}, ${motionTokens.easingSpring}`,
      [DOWN]: motionTokens.easingStandard,
    },
    userSelect: 'none',
    whiteSpace: 'nowrap',
    // Above the area that makes a whole card a button.
    zIndex: { default: null, [stylex.when.ancestor(':has([data-slot="card-trigger"])', cardMarker)]: 1 },
  },
  pill: { borderRadius: cornerTokens.cornerFull },
})

const neutral = (background: string, hover: string, border: string, text: string) => ({
  backgroundColor: { default: background, [HOVERED]: hover, [ON]: colorTokens.backgroundNeutralTintHover },
  borderColor: border,
  color: { default: text, [HOVERED]: colorTokens.textDefault, [ON]: colorTokens.textDefault },
})
const accented = (background: string, hover: string, border: string, text: string) => ({
  backgroundColor: { default: background, [HOVERED]: hover, [ON]: colorTokens.backgroundAccentTint },
  borderColor: { default: border, [ON]: colorTokens.backgroundAccentTintHover },
  color: { default: text, [HOVERED]: colorTokens.textDefault, [ON]: colorTokens.textAccent },
})

export const variants = stylex.create({
  plain: neutral('transparent', colorTokens.backgroundNeutralTint, 'transparent', colorTokens.textDefault),
  outline: neutral(
    'transparent',
    colorTokens.backgroundNeutralTint,
    colorTokens.borderDefault,
    colorTokens.textDefault,
  ),
  soft: neutral(
    colorTokens.backgroundNeutralTint,
    colorTokens.backgroundNeutralTintHover,
    'transparent',
    colorTokens.textMuted,
  ),
})

/** The variants in the accent tone, which shows while the toggle is pressed. */
export const accentVariants = stylex.create({
  plain: accented('transparent', colorTokens.backgroundNeutralTint, 'transparent', colorTokens.textDefault),
  outline: accented(
    'transparent',
    colorTokens.backgroundNeutralTint,
    colorTokens.borderDefault,
    colorTokens.textDefault,
  ),
  soft: accented(
    colorTokens.backgroundNeutralTint,
    colorTokens.backgroundNeutralTintHover,
    'transparent',
    colorTokens.textMuted,
  ),
})

const sized = (height: string, padding: string) => ({ height, minWidth: height, paddingInline: padding })

export const sizes = stylex.create({
  'extra-small': {
    ...sized(dimensionTokens.heightExtraSmall, spaceTokens.size1_5),
    fontVariantNumeric: 'tabular-nums',
    gap: spaceTokens.size1,
  },
  small: sized(dimensionTokens.heightSmall, spaceTokens.paddingControl),
  medium: sized(dimensionTokens.heightMedium, spaceTokens.paddingControl),
  large: sized(dimensionTokens.heightLarge, spaceTokens.size3),
})
