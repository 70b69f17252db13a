import * as stylex from '@stylexjs/stylex'
import { fadeTokens } from '../tabs/fade.stylex.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

const fadeIn = stylex.keyframes({ to: { [fadeTokens.start]: spaceTokens.size6 } })
const fadeOut = stylex.keyframes({ from: { [fadeTokens.end]: spaceTokens.size6 }, to: { [fadeTokens.end]: '0px' } })
const FADES = `transparent, black ${fadeTokens.start}, black calc(100% - ${fadeTokens.end}), transparent`

const CARD_CORNER = `calc(${cornerTokens.cornerPanel} - ${spaceTokens.size2} - ${strokeTokens.widthHairline})`

export const boardStyles = stylex.create({
  board: {
    alignItems: 'stretch',
    // The edges fade while there are more columns beyond them.
    animationFillMode: 'both',
    animationName: `${fadeIn}, ${fadeOut}`,
    // oxlint-disable-next-line @stylexjs/valid-styles -- the rule doesn't know this property yet
    animationRange: `0 ${spaceTokens.size6}, calc(100% - ${spaceTokens.size6}) 100%`,
    animationTimeline: 'scroll(self inline)',
    animationTimingFunction: 'linear',
    display: 'flex',
    gap: spaceTokens.size3,
    height: '100%',
    maskImage: {
      default: `linear-gradient(to right, ${FADES})`,
      ':is(:dir(rtl))': `linear-gradient(to left, ${FADES})`,
    },
    minHeight: 0,
    minWidth: 0,
    overflowX: 'auto',
    padding: spaceTokens.size3,
  },
  header: {
    alignItems: 'center',
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size2,
    minHeight: dimensionTokens.heightMedium,
    paddingInline: spaceTokens.size1,
  },
  count: { color: colorTokens.textMuted, fontVariantNumeric: 'tabular-nums' },
  list: {
    alignContent: 'start',
    display: 'grid',
    flexGrow: 1,
    gap: spaceTokens.size2,
    gridTemplateColumns: 'minmax(0, 1fr)',
    // Focus rings reach into the padding, which would move the cards.
    margin: `calc(${spaceTokens.size1} * -1)`,
    minHeight: 0,
    overflowY: 'auto',
    padding: spaceTokens.size1,
  },
  empty: {
    borderColor: colorTokens.borderDefault,
    borderRadius: CARD_CORNER,
    borderStyle: 'dashed',
    borderWidth: strokeTokens.widthHairline,
    color: colorTokens.textMuted,
    display: 'grid',
    margin: 0,
    padding: spaceTokens.size3,
    placeItems: 'center',
    textAlign: 'center',
  },
})

const DRAGGED_OVER = ':is([data-drag-over])'

export const columns = stylex.create({
  column: {
    borderColor: 'transparent',
    borderRadius: cornerTokens.cornerPanel,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    display: 'flex',
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    gap: spaceTokens.size2,
    maxWidth: dimensionTokens.widthBoardColumnMaximum,
    minWidth: dimensionTokens.widthBoardColumnMinimum,
    padding: spaceTokens.size2,
  },
  plain: { backgroundColor: colorTokens.backgroundNeutralTint },
  target: {
    backgroundColor: { default: colorTokens.backgroundPanel, [DRAGGED_OVER]: colorTokens.backgroundNeutralTint },
    borderColor: { default: 'transparent', [DRAGGED_OVER]: colorTokens.borderSelected },
  },
  narrow: { alignSelf: 'start', flexBasis: 'auto', flexGrow: 0, minWidth: 0 },
})
