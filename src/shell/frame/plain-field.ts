import * as stylex from '@stylexjs/stylex'
import { colorTokens, cornerTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'

const styles = stylex.create({
  field: {
    backgroundColor: 'transparent',
    borderColor: { default: colorTokens.borderInput, ':focus': colorTokens.outlineFocus },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    boxSizing: 'border-box',
    flexShrink: 0,
    outline: 'none',
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size3,
    resize: 'none',
  },
})

/** A text field of the plain page. */
export const plainField = styles.field
