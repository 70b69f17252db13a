import * as stylex from '@stylexjs/stylex'

const semantic = (token: string) => `var(--mw-semantic-${token})`
const component = (token: string) => `var(--mw-component-${token})`
const button = (token: string) => `var(--mw-component-button-color-${token})`
const alert = (token: string) => `var(--mw-component-alert-color-${token})`

/** Shows less of what lies behind, and nothing of it to people who want it calm. */
const blurred = (radius: string, saturation: string) => ({
  default: `blur(${radius}) saturate(${saturation})`,
  '@media (prefers-reduced-transparency: reduce), (prefers-contrast: more)': 'none',
})

export const buttonColorTokens = stylex.defineVars({
  backgroundPrimaryRest: button('background-primary-rest'),
  backgroundPrimaryHover: button('background-primary-hover'),
  textOnPrimary: button('text-on-primary'),
  backgroundSecondaryRest: button('background-secondary-rest'),
  backgroundDestructiveRest: button('background-destructive-rest'),
  backgroundSecondaryHover: button('background-secondary-hover'),
  backgroundDestructiveHover: button('background-destructive-hover'),
  textDestructive: button('text-destructive'),
  textDestructiveOnScrim: button('text-destructive-on-scrim'),
  backgroundSuccessRest: button('background-success-rest'),
  backgroundSuccessHover: button('background-success-hover'),
  textOnSuccess: button('text-on-success'),
})

export const dotSizeTokens = stylex.defineVars({ diameterDefault: '0.5rem', diameterSmall: '0.375rem' })

export const shadowTokens = stylex.defineVars({
  elevationSmall: semantic('shadow-elevation-small'),
  elevationMedium: semantic('shadow-elevation-medium'),
  elevationLarge: semantic('shadow-elevation-large'),
  elevationEdge: semantic('shadow-elevation-edge'),
  outlineFocus: semantic('shadow-outline-focus'),
  outlineInvalid: semantic('shadow-outline-invalid'),
  highlightGlass: semantic('shadow-highlight-glass'),
})

export const popupTokens = stylex.defineVars({
  background: component('popup-color-background-default'),
  text: component('popup-color-text-default'),
  border: component('popup-color-border-default'),
  backdropFilter: blurred(component('popup-material-blur-radius-default'), semantic('material-saturation-overlay')),
})

export const materialTokens = stylex.defineVars({
  fieldRest: semantic('material-background-field-rest'),
  fieldHover: semantic('material-background-field-hover'),
  surfaceBase: component('surface-material-background-base'),
  surfaceContent: component('surface-material-background-content'),
  surfaceOverlay: component('surface-material-background-overlay'),
  surfaceComposer: component('surface-material-background-composer'),
  filterBase: blurred(semantic('material-blur-radius-base'), semantic('material-saturation-base')),
  filterContent: blurred(semantic('material-blur-radius-content'), semantic('material-saturation-base')),
  filterOverlay: blurred(semantic('material-blur-radius-overlay'), semantic('material-saturation-overlay')),
  filterComposer: blurred(semantic('material-blur-radius-composer'), semantic('material-saturation-overlay')),
})

export const gradientTokens = stylex.defineVars({
  backgroundDestructiveSubtle: semantic('gradient-background-destructive-subtle'),
  backgroundSuccessSubtle: semantic('gradient-background-success-subtle'),
  backgroundWarningSubtle: semantic('gradient-background-warning-subtle'),
  backgroundInformationSubtle: semantic('gradient-background-information-subtle'),
  backgroundAccentSubtle: semantic('gradient-background-accent-subtle'),
  backgroundGrain: semantic('gradient-background-grain'),
})

export const alertColorTokens = stylex.defineVars({
  backgroundDefault: alert('background-default'),
  backgroundSuccess: alert('background-success'),
  backgroundWarning: alert('background-warning'),
  backgroundDestructive: alert('background-destructive'),
  backgroundInformation: alert('background-information'),
  textDefault: alert('text-default'),
  textSuccess: alert('text-success'),
  textWarning: alert('text-warning'),
  textDestructive: alert('text-destructive'),
  textInformation: alert('text-information'),
  borderDefault: alert('border-default'),
  borderSuccess: alert('border-success'),
  borderWarning: alert('border-warning'),
  borderDestructive: alert('border-destructive'),
  borderInformation: alert('border-information'),
})

export const layerOrderTokens = stylex.defineVars({
  chrome: semantic('layer-order-chrome'),
  stickyCell: semantic('layer-order-sticky-cell'),
})

export const gifPickerSizeTokens = stylex.defineVars({
  widthDefault: component('gif-picker-size-width-default'),
  heightDefault: component('gif-picker-size-height-default'),
})

export const pictureControlTokens = stylex.defineVars({
  backgroundDefault: component('picture-control-color-background-default'),
  backgroundHover: component('picture-control-color-background-hover'),
  backgroundPressed: component('picture-control-color-background-pressed'),
})

export const boardColorTokens = stylex.defineVars({ backgroundCard: component('board-color-background-card') })
