import * as stylex from '@stylexjs/stylex'
import { buttonColorTokens } from './component-tokens.stylex.ts'
import { colorTokens, dimensionTokens, spaceTokens } from './tokens.stylex.ts'

// A theme is an ordinary style: it gives roles other values in the element that carries it and in all that lies inside.

const tinted = (color: string, share: number) => `color-mix(in srgb, ${color} ${share}%, transparent)`
const ofData = (share: number) => `color-mix(in oklab, var(--mw-tint-color) ${share}%, transparent)`

/** Primary buttons in the colour of what they are about. */
export const toneThemes = stylex.create({
  default: {},
  success: {
    [buttonColorTokens.backgroundPrimaryRest]: tinted(colorTokens.textSuccess, 14),
    [buttonColorTokens.backgroundPrimaryHover]: tinted(colorTokens.textSuccess, 22),
    [buttonColorTokens.textOnPrimary]: colorTokens.textSuccess,
  },
  warning: {
    [buttonColorTokens.backgroundPrimaryRest]: tinted(colorTokens.textWarning, 14),
    [buttonColorTokens.backgroundPrimaryHover]: tinted(colorTokens.textWarning, 22),
    [buttonColorTokens.textOnPrimary]: colorTokens.textWarning,
  },
  destructive: {
    [buttonColorTokens.backgroundPrimaryRest]: tinted(colorTokens.textDestructive, 14),
    [buttonColorTokens.backgroundPrimaryHover]: tinted(colorTokens.textDestructive, 22),
    [buttonColorTokens.textOnPrimary]: colorTokens.textDestructive,
  },
  information: {
    [buttonColorTokens.backgroundPrimaryRest]: tinted(colorTokens.textInformation, 14),
    [buttonColorTokens.backgroundPrimaryHover]: tinted(colorTokens.textInformation, 22),
    [buttonColorTokens.textOnPrimary]: colorTokens.textInformation,
  },
})

const themes = stylex.create({
  brandButton: {
    [buttonColorTokens.backgroundPrimaryRest]: 'var(--mw-brand-color)',
    [buttonColorTokens.backgroundPrimaryHover]: 'color-mix(in oklab, var(--mw-brand-color) 88%, black)',
    [buttonColorTokens.textOnPrimary]: 'var(--mw-brand-color-text)',
  },
  onScrimButton: { [buttonColorTokens.textDestructive]: buttonColorTokens.textDestructiveOnScrim },
  // The root element has no tint, so there these roles are empty.
  tintScope: {
    [colorTokens.backgroundTintDataFaint]: ofData(9),
    [colorTokens.backgroundTintDataRest]: ofData(16),
    [colorTokens.backgroundTintDataStrong]: ofData(28),
  },
  // Each role takes the token of the next smaller one; reading the smaller role itself would shrink twice.
  compactDimension: {
    [dimensionTokens.heightLarge]: 'var(--mw-semantic-size-height-medium)',
    [dimensionTokens.heightMedium]: 'var(--mw-semantic-size-height-small)',
    [dimensionTokens.heightSmall]: 'var(--mw-semantic-size-height-extra-small)',
    [dimensionTokens.heightPaneHeader]: 'var(--mw-semantic-size-height-target-touch)',
  },
  compactSpace: {
    [spaceTokens.size4]: 'var(--mw-semantic-spacing-size-3)',
    [spaceTokens.size6]: 'var(--mw-semantic-spacing-size-4)',
    [spaceTokens.size8]: 'var(--mw-semantic-spacing-size-6)',
    [spaceTokens.gapSection]: 'var(--mw-semantic-spacing-size-6)',
  },
})

/** Primary buttons in a service's own colours: `--mw-brand-color` and `--mw-brand-color-text`. */
export const brandButtonTheme = themes.brandButton
export const onScrimButtonTheme = themes.onScrimButton
/** For an element that sets `--mw-tint-color`. */
export const tintScopeTheme = themes.tintScope
export const compactDimensionTheme = themes.compactDimension
export const compactSpaceTheme = themes.compactSpace
