import * as stylex from '@stylexjs/stylex'
import { colorTokens, dimensionTokens, opacityTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

/** The element itself, or the field or the fieldset that it stands in. */
const DISABLED =
  ':is(:disabled, [data-disabled]:not([data-disabled="false"]), :is([data-slot="field"], [data-slot="field-set"])[data-disabled]:not([data-disabled="false"]) *)'

const styles = stylex.create({
  visuallyHidden: {
    borderWidth: 0,
    clipPath: 'inset(50%)',
    height: strokeTokens.widthHairline,
    margin: 0,
    overflow: 'hidden',
    padding: 0,
    position: 'absolute',
    userSelect: 'none', // nobody copies what they don't see
    whiteSpace: 'nowrap',
    width: strokeTokens.widthHairline,
  },
  cutAtStart: {
    direction: 'rtl',
    minWidth: 0,
    overflow: 'hidden',
    // `:dir` is about the page, not about the direction above.
    textAlign: { default: 'left', ':is(:dir(rtl))': 'right' },
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
  emphasis: { color: colorTokens.textDefault, fontWeight: 'var(--mw-semantic-font-weight-header)' },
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

/** One line that loses its beginning where it is too long, for a path in a `bdi`. */
export const textCutAtStart = styles.cutAtStart

/** Names within a sentence. */
export const textEmphasis = styles.emphasis

/** The dots from a label to its value. */
export const leaderStyle = styles.leader

export const dimWhenDisabled = styles.dimmed
export const dimLabelWhenDisabled = styles.dimmedLabel
