import * as stylex from '@stylexjs/stylex'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  iconSizeTokens,
  motionTokens,
  opacityTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'
import { iconMediaMarker } from './items.stylex.ts'

const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]), [aria-disabled="true"])'
const ENABLED = ':not(:disabled, [data-disabled]:not([data-disabled="false"]), [aria-disabled="true"])'
const PRESSED = `:is(:active, [data-preview~="active"])${ENABLED}`
const HOVERED = `:is(:hover, [data-preview~="hover"]):not(:active, [data-preview~="active"])${ENABLED}`
const TOUCHED = `:is(:hover, :active, [data-preview])${ENABLED}`

/** A row that holds actions which may take a line of their own. */
const STACKED = ':has(> [data-slot="item-actions-stack"])'
const NARROW = '@container item (max-width: 26rem)'

const INNER_CORNER = `calc(${cornerTokens.cornerLarge} - ${strokeTokens.widthHairline})`

export const rows = stylex.create({
  item: {
    alignItems: 'center',
    backgroundColor: 'transparent',
    borderColor: 'transparent',
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    boxSizing: 'border-box',
    color: colorTokens.textDefault,
    containerName: 'item',
    containerType: { default: null, [STACKED]: 'inline-size' },
    cursor: { default: null, [DISABLED]: 'not-allowed' },
    display: 'flex',
    flexWrap: { default: 'nowrap', [STACKED]: 'wrap' },
    gap: spaceTokens.size2,
    margin: 0,
    minWidth: 0,
    opacity: { default: null, [DISABLED]: opacityTokens.contentDisabled },
    paddingInline: spaceTokens.size2,
    textAlign: 'start',
    textDecoration: 'none',
    width: '100%',
  },
  flush: { paddingInline: 0 },
  interactive: {
    backgroundColor: {
      default: 'transparent',
      [HOVERED]: colorTokens.backgroundNeutralTint,
      [PRESSED]: colorTokens.backgroundNeutralTintHover,
    },
    cursor: { default: 'pointer', [DISABLED]: 'not-allowed' },
    scale: { default: 'none', [PRESSED]: 0.99 },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color, scale',
    transitionTimingFunction: motionTokens.easingStandard,
  },
  interactiveMuted: {
    backgroundColor: {
      default: colorTokens.backgroundNeutralTint,
      [TOUCHED]: colorTokens.backgroundNeutralTintHover,
    },
  },
  selected: {
    backgroundColor: {
      default: colorTokens.backgroundNeutralTint,
      [TOUCHED]: colorTokens.backgroundNeutralTintHover,
    },
  },
  /** Inside a border that all rows share. */
  bordered: {
    borderRadius: 0,
    borderWidth: 0,
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartWidth: { default: strokeTokens.widthHairline, ':first-child': 0 },
  },
  wrapper: {
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartStyle: 'solid',
    borderBlockStartWidth: { default: strokeTokens.widthHairline, ':first-child': 0 },
    borderEndEndRadius: { default: 0, ':last-child': INNER_CORNER },
    borderEndStartRadius: { default: 0, ':last-child': INNER_CORNER },
    borderStartEndRadius: { default: 0, ':first-child': INNER_CORNER },
    borderStartStartRadius: { default: 0, ':first-child': INNER_CORNER },
  },
  wrapped: {
    borderRadius: 'inherit',
    borderWidth: 0,
    outlineOffset: `calc(${strokeTokens.widthOutline} * -1)`,
  },
})

const sized = (minHeight: string, paddingBlock: string) => ({ minHeight, paddingBlock })
export const sizes = stylex.create({
  medium: sized(dimensionTokens.heightLarge, spaceTokens.size1_5),
  small: sized(dimensionTokens.heightMedium, spaceTokens.size1),
})

export const variants = stylex.create({
  default: {},
  outline: { borderColor: colorTokens.borderDefault },
  muted: { backgroundColor: colorTokens.backgroundNeutralTint },
})

const TITLE_AND_DESCRIPTION = `calc(var(--mw-semantic-font-line-height-compact) + ${spaceTokens.size0_5} + var(--mw-semantic-font-line-height-metadata))`

export const medias = stylex.create({
  media: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: 'inline-flex',
    flexShrink: 0,
    justifyContent: 'center',
  },
  tile: {
    backgroundColor: colorTokens.backgroundMuted,
    height: dimensionTokens.heightMedium,
    // What is drawn, such as a dot at its corner, may reach beyond the tile.
    overflow: { default: 'visible', ':has(> img)': 'hidden' },
    width: dimensionTokens.heightMedium,
  },
  tall: {
    alignSelf: 'start',
    height: `var(--item-tile-height, ${TITLE_AND_DESCRIPTION})`,
    width: `var(--item-tile-height, ${TITLE_AND_DESCRIPTION})`,
  },
})

export const texts = stylex.create({
  content: {
    display: 'grid',
    flexBasis: 0,
    flexGrow: 1,
    flexShrink: 1,
    minWidth: 0,
    rowGap: spaceTokens.size0_5,
  },
  title: {
    alignItems: 'center',
    display: 'flex',
    gap: spaceTokens.size2,
    minWidth: 0,
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
  wrappedTitle: { overflowWrap: 'anywhere', whiteSpace: 'normal' },
  truncated: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  description: {
    color: colorTokens.textMuted,
    margin: 0,
    minWidth: 0,
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
  wrappedDescription: {
    WebkitBoxOrient: 'vertical',
    WebkitLineClamp: 3,
    display: '-webkit-box',
    overflowWrap: 'anywhere',
    whiteSpace: 'normal',
  },
})

export const actions = stylex.create({
  actions: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size2,
  },
  stacked: {
    boxSizing: 'border-box',
    flexBasis: { default: 'auto', [NARROW]: '100%' },
    paddingInlineStart: {
      default: 0,
      [NARROW]: {
        default: 0,
        // Below the text, not below the picture.
        [stylex.when.siblingBefore(':not(:empty)', iconMediaMarker)]:
          `calc(${dimensionTokens.heightMedium} + ${spaceTokens.size2})`,
      },
    },
  },
})

export const indents = stylex.create({
  indent: {
    paddingInlineEnd: spaceTokens.size3,
    paddingInlineStart: `var(--section-card-text-inset, calc(${spaceTokens.size3} + ${iconSizeTokens.sizeWidthMedium} + ${spaceTokens.size2}))`,
  },
  flushEnd: { paddingInlineEnd: 0 },
})

export const lists = stylex.create({
  list: {
    alignContent: 'start',
    display: 'grid',
    // A long text is cut off in its row.
    gridTemplateColumns: 'minmax(0, 1fr)',
    listStyle: 'none',
    margin: 0,
    minWidth: 0,
    padding: 0,
  },
  /** The borders of its rows, which are seldom seen, lie on the edges around the list. */
  plain: { gap: spaceTokens.size0_5, marginInline: `calc(${strokeTokens.widthHairline} * -1)` },
  /** The text of its rows begins where the text around the list does. */
  flush: { marginInline: `calc((${spaceTokens.size2} + ${strokeTokens.widthHairline}) * -1)` },
  bordered: {
    borderColor: colorTokens.borderDefault,
    borderRadius: cornerTokens.cornerLarge,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    overflow: 'hidden',
  },
  label: {
    alignItems: 'center',
    color: colorTokens.textDefault,
    display: 'flex',
    gap: spaceTokens.size2,
    minHeight: dimensionTokens.heightMedium,
    paddingInline: spaceTokens.size2,
  },
  count: { color: colorTokens.textMuted, fontVariantNumeric: 'tabular-nums' },
  nested: { display: 'grid', minWidth: 0 },
})
