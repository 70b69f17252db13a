import * as stylex from '@stylexjs/stylex'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

/** Follows the corner of the popup, inside its border. */
const CORNER = `calc(${cornerTokens.cornerLarge} - ${strokeTokens.widthHairline})`

/** The search row at the top of a picker. */
export const pickerSearchStyles = stylex.create({
  row: {
    alignItems: 'center',
    borderBlockEndColor: colorTokens.borderDefault,
    borderBlockEndStyle: 'solid',
    borderBlockEndWidth: strokeTokens.widthHairline,
    borderStartEndRadius: CORNER,
    borderStartStartRadius: CORNER,
    color: colorTokens.textMuted,
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size2,
    height: dimensionTokens.heightLarge,
    outlineColor: colorTokens.outlineFocus,
    outlineOffset: `calc(${strokeTokens.widthOutline} * -1)`,
    outlineStyle: { default: 'none', ':has(input[data-keyboard-focus])': 'solid' },
    outlineWidth: strokeTokens.widthOutline,
    paddingInline: spaceTokens.size3,
  },
  field: {
    '::placeholder': { color: colorTokens.textMuted },
    backgroundColor: 'transparent',
    borderStyle: 'none',
    caretColor: colorTokens.backgroundAccent,
    color: colorTokens.textDefault,
    flexGrow: 1,
    margin: 0,
    minWidth: 0,
    outline: 'none',
    padding: 0,
  },
})
