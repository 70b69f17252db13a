import * as stylex from '@stylexjs/stylex'
import { materialTokens, popupTokens, shadowTokens } from '../tokens/component-tokens.stylex.ts'
import { cornerStyles } from './corner-styles.ts'
import { motionStyles } from './motion-styles.ts'
import { onScrimButtonTheme } from '../tokens/themes.ts'
import { colorTokens, cornerTokens, motionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

const ENABLED = ':not(:disabled, [data-disabled]:not([data-disabled="false"]))'
const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]))'
const PRESSED = `:is(:active, [data-preview~="active"])${ENABLED}`
const HIGHLIGHTED = `:is([data-highlighted], [data-preview~="hover"])${ENABLED}`
const RESTING = `${HIGHLIGHTED}:not(:active, [data-preview~="active"])`

const styles = stylex.create({
  popup: {
    '--mw-inner-radius': 'initial',
    backdropFilter: popupTokens.backdropFilter,
    backgroundColor: popupTokens.background,
    borderColor: popupTokens.border,
    borderRadius: cornerTokens.cornerLarge,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    boxShadow: shadowTokens.elevationMedium,
    color: popupTokens.text,
    outline: 'none',
    // It stands in what opens it, which may be a text that keeps its line breaks.
    whiteSpace: 'normal',
  },
  modal: { boxShadow: shadowTokens.elevationLarge },
  card: {
    '--mw-inner-radius': 'initial',
    backgroundColor: materialTokens.surfaceContent,
    boxShadow: `${shadowTokens.elevationEdge}, ${shadowTokens.elevationSmall}`,
    color: colorTokens.textDefault,
  },
  backdrop: {
    backgroundColor: colorTokens.backgroundScrim,
    inset: 0,
    // What stays usable below a dialog, such as the buttons of a call, can be pressed; the rest of the page is inert.
    pointerEvents: 'none',
    position: 'fixed',
  },
  item: {
    alignItems: 'center',
    // Concentric with a popup that doesn't say otherwise.
    borderRadius: `var(--mw-inner-radius, calc(${cornerTokens.cornerLarge} - ${spaceTokens.size1} - ${strokeTokens.widthHairline}))`,
    backgroundColor: { default: 'transparent', [HIGHLIGHTED]: colorTokens.backgroundNeutralTint },
    color: { default: 'inherit', [HIGHLIGHTED]: colorTokens.textDefault, [DISABLED]: colorTokens.textMuted },
    cursor: 'default',
    display: 'flex',
    gap: spaceTokens.size2,
    outline: 'none',
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size2,
    scale: { default: 'none', [PRESSED]: 0.98 },
    transitionProperty: 'background-color, scale',
    // The highlight follows the pointer and the keys without a delay.
    transitionDuration: {
      default: `${motionTokens.durationFast}, ${motionTokens.durationEmphasis}`,
      [RESTING]: `0s, ${motionTokens.durationEmphasis}`,
      [PRESSED]: motionTokens.durationFast,
    },
    transitionTimingFunction: {
      default: `${motionTokens.easingStandard}, ${motionTokens.easingSpring}`,
      [PRESSED]: motionTokens.easingStandard,
    },
    userSelect: 'none',
  },
})

const popup = [typography.body, styles.popup, cornerStyles.smooth, motionStyles.scale]

export const surfaceStyles = {
  popup,
  modal: [popup, styles.modal, onScrimButtonTheme],
  card: [styles.card, cornerStyles.card],
  backdrop: [styles.backdrop, motionStyles.fade],
  /** A row of a menu or a list that is highlighted by the pointer or the keys. */
  item: [typography.control, styles.item, cornerStyles.smooth],
}
