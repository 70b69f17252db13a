import * as stylex from '@stylexjs/stylex'
import { buttonColorTokens } from '../tokens/component-tokens.stylex.ts'
import { calloutMarker } from '../tokens/markers.stylex.ts'
import { colorTokens, opacityTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

const ENABLED = ':not(:disabled, [data-disabled]:not([data-disabled="false"]))'
const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]))'
const HOVERED = `:is(:hover, [data-preview~="hover"])${ENABLED}`
const ON = `:is([aria-pressed="true"])${ENABLED}`
const HOVERED_OR_ON = `:is(:hover, [data-preview~="hover"], [aria-pressed="true"])${ENABLED}`
const ON_AND_DISABLED = `:is([aria-pressed="true"])${DISABLED}`
const OFF_AND_DISABLED = `:not([aria-pressed="true"])${DISABLED}`

const HALF = `calc(${opacityTokens.contentDisabled} * 100%)`

/** Text that keeps its colour when it is disabled, only weaker. */
const colored = (color: string) => ({
  color: { default: color, [DISABLED]: `color-mix(in oklab, ${color} ${HALF}, transparent)` },
})

/** Without backgrounds, only an edge tells a button from text. */
const edged = {
  borderStyle: { default: 'none', '@media (forced-colors: active)': 'solid' },
  borderWidth: strokeTokens.widthHairline,
}

const bordered = { borderStyle: 'solid', borderWidth: strokeTokens.widthHairline }

export const variants = stylex.create({
  primary: {
    ...edged,
    backgroundColor: {
      default: buttonColorTokens.backgroundPrimaryRest,
      [HOVERED]: buttonColorTokens.backgroundPrimaryHover,
      [DISABLED]: buttonColorTokens.backgroundSecondaryRest,
    },
    color: { default: buttonColorTokens.textOnPrimary, [DISABLED]: colorTokens.textMuted },
  },
  secondary: { ...bordered, borderColor: { default: colorTokens.borderInput, [DISABLED]: 'transparent' } },
  outline: {
    ...bordered,
    ...colored(colorTokens.textDefault),
    backgroundColor: { default: 'transparent', [HOVERED]: buttonColorTokens.backgroundSecondaryRest },
    borderColor: {
      default: colorTokens.borderDefault,
      [ON]: colorTokens.borderSelected,
      [ON_AND_DISABLED]: `color-mix(in oklab, ${colorTokens.borderSelected} ${HALF}, transparent)`,
      [OFF_AND_DISABLED]: `color-mix(in oklab, ${colorTokens.borderDefault} ${HALF}, transparent)`,
    },
  },
  ghost: {
    ...colored(colorTokens.textDefault),
    backgroundColor: { default: 'transparent', [HOVERED_OR_ON]: buttonColorTokens.backgroundSecondaryRest },
  },
  link: {
    ...colored('var(--mw-link-color)'),
    '--mw-link-color': {
      default: colorTokens.textAccent,
      [stylex.when.ancestor(':is(*)', calloutMarker)]: 'currentColor',
    },
    backgroundColor: 'transparent',
    textDecoration: { default: 'none', [HOVERED]: 'underline from-font' },
    textUnderlineOffset: spaceTokens.size0_5,
  },
  success: {
    ...edged,
    backgroundColor: {
      default: buttonColorTokens.backgroundSuccessRest,
      [HOVERED]: buttonColorTokens.backgroundSuccessHover,
      [DISABLED]: buttonColorTokens.backgroundSecondaryRest,
    },
    color: { default: buttonColorTokens.textOnSuccess, [DISABLED]: colorTokens.textMuted },
  },
  destructive: {
    ...edged,
    backgroundColor: {
      default: buttonColorTokens.backgroundDestructiveRest,
      [HOVERED]: buttonColorTokens.backgroundDestructiveHover,
      [DISABLED]: buttonColorTokens.backgroundSecondaryRest,
    },
    color: {
      default: buttonColorTokens.textDestructive,
      [HOVERED]: buttonColorTokens.textDestructiveOnScrim, // reads on the stronger tint, too
      [DISABLED]: colorTokens.textMuted,
    },
  },
})

export const tones = stylex.create({
  default: {},
  muted: {
    color: {
      default: colorTokens.textMuted,
      [HOVERED]: colorTokens.textDefault,
      [DISABLED]: `color-mix(in oklab, ${colorTokens.textMuted} ${HALF}, transparent)`,
    },
  },
  destructive: colored(colorTokens.textDestructive),
  accent: colored(colorTokens.textAccent),
})

/** Ghost buttons in the accent tone. */
export const accentGhost = stylex.create({
  button: { backgroundColor: { default: 'transparent', [HOVERED_OR_ON]: colorTokens.backgroundAccentTint } },
}).button
