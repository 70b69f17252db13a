import * as stylex from '@stylexjs/stylex'
import { materialTokens, shadowTokens } from '../tokens/component-tokens.stylex.ts'
import { colorTokens, cornerTokens, motionTokens, opacityTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]))'
/** Also what takes no text for now, because it is saving the last one. */
const DIMMED = `:is(:disabled, [data-disabled]:not([data-disabled="false"]), [aria-busy="true"])`
const HOVERED =
  ':is(:hover, [data-preview~="hover"]):not(:disabled, [data-disabled]:not([data-disabled="false"]), :has(:disabled))'

/** What everything has in common that a person fills in. */
export const fieldStyles = stylex.create({
  frame: {
    backdropFilter: materialTokens.filterBase,
    backgroundColor: { default: materialTokens.fieldRest, [HOVERED]: materialTokens.fieldHover },
    borderColor: colorTokens.borderInput,
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    color: colorTokens.textDefault,
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color, box-shadow, opacity',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  invalid: {
    boxShadow: { default: 'none', ':is([aria-invalid="true"], [data-invalid])': shadowTokens.outlineInvalid },
  },
  text: {
    '::placeholder': { color: colorTokens.textMuted, opacity: 1 },
    caretColor: colorTokens.backgroundAccent,
    color: colorTokens.textDefault,
    cursor: { default: 'text', [DISABLED]: 'not-allowed' },
  },
  code: { fontFamily: 'var(--mw-semantic-font-family-monospace)' },
  disabled: { opacity: { default: 1, [DIMMED]: opacityTokens.contentDisabled } },
})
