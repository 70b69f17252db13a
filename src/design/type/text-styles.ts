import * as stylex from '@stylexjs/stylex'
import { colorTokens, dimensionTokens, opacityTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

/** The element itself, or the field that it stands in. */
const DISABLED =
  ':is(:disabled, [data-disabled]:not([data-disabled="false"]), [data-slot="field"][data-disabled]:not([data-disabled="false"]) *)'

const styles = stylex.create({
  visuallyHidden: {
    borderWidth: 0,
    clipPath: 'inset(50%)',
    height: strokeTokens.widthHairline,
    margin: 0,
    overflow: 'hidden',
    padding: 0,
    position: 'absolute',
    whiteSpace: 'nowrap',
    width: strokeTokens.widthHairline,
  },
  leader: {
    borderBlockEndColor: colorTokens.borderInput,
    borderBlockEndStyle: 'dotted',
    borderBlockEndWidth: strokeTokens.widthHairline,
    flexGrow: 1,
    minWidth: dimensionTokens.heightSmall,
  },
  dimmed: { opacity: { default: null, [DISABLED]: opacityTokens.contentDisabled } },
  dimmedLabel: {
    color: {
      default: null,
      [DISABLED]: `color-mix(in oklab, currentColor calc(${opacityTokens.contentDisabled} * 100%), transparent)`,
    },
  },
})

/** Without the empty room above capitals and below the baseline, so that text can be centred and aligned exactly. */
export const textTrim = stylex.create({ trim: { textBox: 'trim-both cap alphabetic' } })

/** Read aloud, not shown. What holds it must be positioned, else it doesn't scroll along and makes the page longer. */
export const visuallyHidden = styles.visuallyHidden

/** The dots from a label to its value. */
export const leaderStyle = styles.leader

export const dimWhenDisabled = styles.dimmed
export const dimLabelWhenDisabled = styles.dimmedLabel
