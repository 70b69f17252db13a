import * as stylex from '@stylexjs/stylex'
import { popupTokens } from '#design/tokens/component-tokens.stylex.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'

const CELL = '2.25rem'

/** The picker, the cells of its grids, and the names above them. */
export const emojiStyles = stylex.create({
  picker: {
    display: 'flex',
    flexDirection: 'column',
    height: 'var(--mw-component-emoji-picker-size-height-default)',
    minHeight: '12rem', // else it shrinks to the room there is
  },
  /** What the search leaves of its height. */
  below: { display: 'flex', flexBasis: 0, flexDirection: 'column', flexGrow: 1, minHeight: 0 },
  heading: {
    backgroundColor: popupTokens.background,
    color: colorTokens.textMuted,
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size2,
  },
  cell: {
    alignItems: 'center',
    backgroundColor: { default: 'transparent', ':is([data-active], :hover)': colorTokens.backgroundNeutralTint },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    cursor: 'pointer',
    display: 'flex',
    fontSize: '1.375rem',
    height: CELL,
    justifyContent: 'center',
    lineHeight: 1,
    padding: 0,
    width: CELL,
  },
  image: { height: dimensionTokens.heightExtraSmall, objectFit: 'contain', width: dimensionTokens.heightExtraSmall },
})
