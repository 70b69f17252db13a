import * as stylex from '@stylexjs/stylex'
import { colorTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

/** The thin line around an element, or at one of its sides. */
export const hairlines = stylex.create({
  around: {
    borderColor: colorTokens.borderDefault,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
  },
  above: {
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartStyle: 'solid',
    borderBlockStartWidth: strokeTokens.widthHairline,
  },
  below: {
    borderBlockEndColor: colorTokens.borderDefault,
    borderBlockEndStyle: 'solid',
    borderBlockEndWidth: strokeTokens.widthHairline,
  },
})
