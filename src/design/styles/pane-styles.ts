import * as stylex from '@stylexjs/stylex'
import { colorTokens, dimensionTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

export const paneStyles = stylex.create({
  rail: { maxWidth: dimensionTokens.widthSidebarMaximum, minWidth: dimensionTokens.widthSidebar, width: '20%' },
  edgeStart: {
    '--window-buttons': 'initial',
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: 'solid',
    borderInlineStartWidth: strokeTokens.widthHairline,
  },
  edgeEnd: {
    borderInlineEndColor: colorTokens.borderDefault,
    borderInlineEndStyle: 'solid',
    borderInlineEndWidth: strokeTokens.widthHairline,
  },
})
