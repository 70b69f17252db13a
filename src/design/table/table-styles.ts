import * as stylex from '@stylexjs/stylex'
import { layerOrderTokens } from '../tokens/component-tokens.stylex.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'

// A cell looks as its table and its row say.

const FLUSH_FIRST = ':is(table[data-flush] > * > * > :first-child)'
const FLUSH_LAST = ':is(table[data-flush] > * > * > :last-child)'
const FLUSH = ':is(table[data-flush] *)'

const TOUCHED = ':is(:hover, [data-preview~="hover"], :focus-within)'
const SELECTED_ROW = ':is(table:not([data-flush]) > tbody > [aria-selected="true"] > *)'
const TOUCHED_ROW = `:is(table:not([data-flush]) > tbody > ${TOUCHED}:not([aria-selected="true"]) > *)`
const STRIPED_ROW = `:is(table[data-striped]:not([data-flush]) > tbody > :nth-child(even):not(${TOUCHED}, [aria-selected="true"]) > *)`

const STICKY_START = ':is(table[data-sticky="start"] > :not(tfoot) > * > :first-child)'
const STICKY_END = ':is(table[data-sticky="end"] > :not(tfoot) > * > :last-child)'
const STICKY = `:is(${STICKY_START}, ${STICKY_END})`

/** All but those that only hold a control. */
const WIDE =
  ':is(table[data-wide] > * > * > *):not(:has(> :is([role="checkbox"], [role="switch"], input[type="checkbox"], button:only-child)))'

const TINT = 'var(--mw-table-cell-tint)'

export const frames = stylex.create({
  scroller: { overflowX: 'auto', width: '100%' },
  table: { borderCollapse: 'separate', borderSpacing: 0, textAlign: 'start', width: '100%' },
  caption: {
    captionSide: 'bottom',
    color: colorTokens.textMuted,
    paddingBlockStart: spaceTokens.size2,
    textAlign: 'start',
  },
})

export const cells = stylex.create({
  cell: {
    '--mw-table-cell-tint': {
      default: 'transparent',
      [SELECTED_ROW]: colorTokens.backgroundAccentTint,
      [STRIPED_ROW]: colorTokens.backgroundPanel,
      [TOUCHED_ROW]: colorTokens.backgroundNeutralTint,
    },
    // What scrolls under a sticky cell must not show through its tint.
    backgroundColor: { default: TINT, [STICKY]: colorTokens.backgroundContent },
    backgroundImage: { default: 'none', [STICKY]: `linear-gradient(${TINT}, ${TINT})` },
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartStyle: { default: 'none', ':is(tfoot > :first-child > *)': 'solid' },
    borderBlockStartWidth: strokeTokens.widthHairline,
    borderEndEndRadius: { default: 0, ':last-child': cornerTokens.cornerMedium },
    borderEndStartRadius: { default: 0, ':first-child': cornerTokens.cornerMedium },
    borderInlineEndColor: colorTokens.borderDefault,
    borderInlineEndStyle: { default: 'none', [STICKY_START]: 'solid' },
    borderInlineEndWidth: strokeTokens.widthHairline,
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: { default: 'none', [STICKY_END]: 'solid' },
    borderInlineStartWidth: strokeTokens.widthHairline,
    borderStartEndRadius: { default: 0, ':last-child': cornerTokens.cornerMedium },
    borderStartStartRadius: { default: 0, ':first-child': cornerTokens.cornerMedium },
    boxSizing: 'border-box',
    fontWeight: 'inherit',
    height: dimensionTokens.heightLarge,
    insetInlineEnd: { default: null, [STICKY_END]: 0 },
    insetInlineStart: { default: null, [STICKY_START]: 0 },
    minWidth: { default: null, [WIDE]: '8rem' },
    paddingBlock: spaceTokens.size1,
    paddingInlineEnd: { default: spaceTokens.size3, [FLUSH_LAST]: 0 },
    paddingInlineStart: { default: spaceTokens.size3, [FLUSH_FIRST]: 0 },
    position: { default: null, [STICKY]: 'sticky' },
    textAlign: 'start',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color',
    transitionTimingFunction: motionTokens.easingStandard,
    verticalAlign: 'middle',
    zIndex: { default: null, [STICKY]: layerOrderTokens.stickyCell },
  },
  columnHead: {
    '--mw-table-cell-tint': { default: colorTokens.backgroundPanel, [FLUSH]: 'transparent' },
    borderBlockEndColor: colorTokens.borderDefault,
    borderBlockEndStyle: 'solid',
    borderBlockEndWidth: strokeTokens.widthHairline,
    color: colorTokens.textMuted,
    paddingBlock: 0,
    whiteSpace: 'nowrap',
  },
  numeric: { fontVariantNumeric: 'tabular-nums', textAlign: 'end' },
  muted: { color: colorTokens.textMuted },
  truncated: {
    display: 'block',
    maxWidth: '16rem',
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
})

export const alignments = stylex.create({
  start: {},
  center: { textAlign: 'center' },
  end: { textAlign: 'end' },
})

const SORTED = ':is([aria-sort="ascending"] *, [aria-sort="descending"] *)'

export const sorting = stylex.create({
  button: {
    alignItems: 'center',
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'none',
    color: { default: 'inherit', ':is(:hover, [data-preview~="hover"])': colorTokens.textDefault },
    cursor: 'pointer',
    display: 'inline-flex',
    // The mark takes room also while it is hidden: after the title it would push that away from the numbers' edge.
    flexDirection: { default: 'row', ':is([data-end] > *)': 'row-reverse' },
    font: 'inherit',
    gap: spaceTokens.size1,
    margin: 0,
    padding: 0,
    verticalAlign: 'top',
  },
  mark: {
    opacity: { default: 0, [SORTED]: 1 },
    rotate: { default: '-90deg', ':is([aria-sort="descending"] *)': '90deg' },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'opacity, rotate',
    transitionTimingFunction: motionTokens.easingStandard,
  },
})
