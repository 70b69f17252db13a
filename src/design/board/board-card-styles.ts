import * as stylex from '@stylexjs/stylex'
import { boardColorTokens, shadowTokens } from '../tokens/component-tokens.stylex.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  opacityTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'

/** Concentric with the column around it. */
const CORNER = `calc(${cornerTokens.cornerPanel} - ${spaceTokens.size2} - ${strokeTokens.widthHairline})`
const HOVERED = ':is(:hover, [data-preview~="hover"]):not([data-moving])'
const MOVING = ':is([data-moving])'
const COARSE = '@media (any-pointer: coarse)'

export const cards = stylex.create({
  card: {
    backgroundColor: boardColorTokens.backgroundCard,
    borderColor: { default: colorTokens.borderDefault, [HOVERED]: colorTokens.borderStrong },
    borderRadius: CORNER,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    color: colorTokens.textDefault,
    display: 'grid',
    gap: spaceTokens.size2,
    gridTemplateColumns: 'minmax(0, 1fr)',
    minWidth: 0,
    padding: spaceTokens.size3,
    textAlign: 'start',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'border-color, box-shadow',
    width: '100%',
  },
  movable: {
    borderColor: {
      default: colorTokens.borderDefault,
      [HOVERED]: colorTokens.borderStrong,
      [MOVING]: colorTokens.borderSelected,
    },
    boxShadow: { default: 'none', ':is([data-moving]:not([data-dragging]))': shadowTokens.elevationMedium },
    cursor: 'grab',
    // Its place stays visible while a copy follows the pointer.
    opacity: { default: 1, ':is([data-dragging])': opacityTokens.contentDisabled },
    userSelect: 'none',
  },
  selected: { borderColor: colorTokens.borderSelected },
  interactive: { gap: 0, gridTemplateColumns: 'minmax(0, 1fr) auto', padding: 0 },
  action: {
    backgroundColor: 'inherit',
    borderRadius: 'inherit',
    borderStyle: 'none',
    boxShadow: { default: 'none', ':is([data-drag-preview])': shadowTokens.elevationLarge },
    color: 'inherit',
    cursor: 'pointer',
    display: 'grid',
    font: 'inherit',
    gap: spaceTokens.size2,
    gridTemplateColumns: 'minmax(0, 1fr)',
    letterSpacing: 'inherit',
    margin: 0,
    minWidth: 0,
    outlineColor: colorTokens.borderStrong,
    // The card around it shows the focus.
    outlineStyle: { default: 'none', ':is([data-drag-preview])': 'solid' },
    outlineWidth: strokeTokens.widthHairline,
    padding: spaceTokens.size3,
    textAlign: 'start',
    textDecoration: 'none',
  },
  handle: {
    // Below the icon a finger scrolls the board.
    clipPath: `inset(0 0 calc(100% - ${dimensionTokens.heightTargetTouch}))`,
    color: { default: colorTokens.textMuted, ':is(:active)': colorTokens.textDefault },
    cursor: 'grab',
    display: { default: 'none', [COARSE]: 'grid' },
    justifyContent: 'end',
    minHeight: dimensionTokens.heightTargetTouch,
    paddingBlock: spaceTokens.size3,
    paddingInlineEnd: spaceTokens.size3,
    touchAction: 'none',
    width: dimensionTokens.heightTargetTouch,
  },
  row: {
    alignItems: 'center',
    display: 'flex',
    gap: spaceTokens.size2,
    minHeight: { default: 0, '@media (pointer: coarse)': dimensionTokens.heightTarget },
    minWidth: 0,
  },
  title: { margin: 0, minWidth: 0, overflowWrap: 'anywhere' },
  footer: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: 'flex',
    gap: spaceTokens.size2,
    justifyContent: 'space-between',
  },
})
