import * as stylex from '@stylexjs/stylex'
import { pictureControlTokens, popupTokens } from '../tokens/component-tokens.stylex.ts'
import { colorTokens, cornerTokens, opacityTokens } from '../tokens/tokens.stylex.ts'

const ENABLED = ':not(:disabled, [data-disabled]:not([data-disabled="false"]))'
const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]))'
const HOVERED = `:is(:hover, [data-preview~="hover"]):not(:active, [data-preview~="active"])${ENABLED}`
const PRESSED = `:is(:active, [data-preview~="active"])${ENABLED}`

/** Controls that lie on a picture. */
export const scrimStyles = stylex.create({
  disc: {
    alignItems: 'center',
    backdropFilter: popupTokens.backdropFilter,
    backgroundColor: {
      default: pictureControlTokens.backgroundDefault,
      [HOVERED]: pictureControlTokens.backgroundHover,
      [PRESSED]: pictureControlTokens.backgroundPressed,
    },
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'none',
    color: colorTokens.textOnTooltip,
    cursor: { default: 'pointer', [DISABLED]: 'not-allowed' },
    display: 'flex',
    flexShrink: 0,
    justifyContent: 'center',
    margin: 0,
    opacity: { default: 1, [DISABLED]: opacityTokens.contentDisabled },
    padding: 0,
  },
})
