import * as stylex from '@stylexjs/stylex'
import { colorTokens, dimensionTokens, iconSizeTokens, spaceTokens } from '../tokens/tokens.stylex.ts'

const BESIDE_CLOSE = ':has(~ [data-corner-close])'
const BESIDE_OR_IN = `:is(${BESIDE_CLOSE}, ${BESIDE_CLOSE} > *)`
const BESIDE_OR_BELOW = `:is(${BESIDE_CLOSE}, ${BESIDE_CLOSE} *)`
const BELOW = `:is(${BESIDE_CLOSE} *)`
const ON_COVER = ':is(:has(> [data-slot="sidebar-cover"]) > *)'

const HALF_A_BUTTON = `(${dimensionTokens.heightSmall} + ${iconSizeTokens.sizeWidthMedium}) / 2`
const ROOM = `calc(${HALF_A_BUTTON} + ${spaceTokens.size2})`

/** Leaves room for the dialog's close button, where there is one. */
export const mwDialogRoom = stylex.create({
  room: { paddingInlineEnd: { default: null, [BESIDE_OR_IN]: ROOM } },
  /** For the header of a pane inside the dialog. */
  headerRoom: {
    paddingInlineEnd: { default: null, [BELOW]: `calc(${spaceTokens.size4} + ${ROOM})` },
  },
  barRoom: {
    paddingInlineEnd: {
      default: null,
      [BESIDE_OR_BELOW]: `calc(${spaceTokens.size1_5} + ${dimensionTokens.heightSmall} + ${spaceTokens.size2})`,
    },
  },
  /** The close button's icon, when it lies on a cover picture. */
  onPicture: {
    color: { default: null, [ON_COVER]: colorTokens.textOnTooltip },
  },
})
