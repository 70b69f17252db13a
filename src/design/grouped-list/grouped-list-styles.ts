import * as stylex from '@stylexjs/stylex'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'

const IN_NARROW_LIST = ':is([data-narrow] *)'
const AWAY = ':is([data-starting-style], [data-ending-style])'

export const spans = stylex.create({
  list: { display: 'grid', minWidth: 0, width: '100%' },
  /** Lays its children out on the columns of the list. */
  all: { display: 'grid', gridColumn: '1 / -1', gridTemplateColumns: 'subgrid' },
  line: { gridColumn: '1 / -1' },
  group: {
    alignContent: 'start',
    paddingBlockStart: { default: 0, ':is([data-slot="grouped-list-group"] ~ *)': spaceTokens.size4 },
    rowGap: spaceTokens.size0_5,
  },
  nested: {
    borderBlockEndColor: colorTokens.borderDefault,
    borderBlockEndStyle: { default: 'solid', ':last-child': 'none' },
    borderBlockEndWidth: strokeTokens.widthHairline,
  },
  panel: {
    height: { default: 'var(--collapsible-panel-height)', [AWAY]: 0 },
    // The rows reach beyond the panel at their sides.
    marginInline: `calc(${spaceTokens.size2} * -1)`,
    overflow: 'hidden',
    paddingInline: spaceTokens.size2,
    transitionDuration: motionTokens.durationStandard,
    transitionProperty: 'height',
    transitionTimingFunction: motionTokens.easingStandard,
  },
})

export const rows = stylex.create({
  /** What shows under the pointer reaches beyond the text, which stays aligned with that around the list. */
  row: {
    alignItems: 'center',
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    boxSizing: 'border-box',
    color: colorTokens.textDefault,
    marginInline: `calc(${spaceTokens.size2} * -1)`,
    minHeight: dimensionTokens.heightLarge,
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size2,
    position: 'relative',
    textAlign: 'start',
    textDecoration: 'none',
  },
  divided: {
    '::after': {
      borderBlockEndColor: colorTokens.borderDefault,
      borderBlockEndStyle: 'solid',
      borderBlockEndWidth: strokeTokens.widthHairline,
      bottom: 0,
      content: { default: '""', ':last-child': 'none' },
      insetInline: spaceTokens.size2,
      position: 'absolute',
    },
  },
  /** Begins past the picture of the toggle above. */
  nested: { paddingInlineStart: `calc(${spaceTokens.size2} + ${dimensionTokens.heightMedium} + ${spaceTokens.size2})` },
  interactive: {
    backgroundColor: {
      default: 'transparent',
      ':is(:hover, [data-preview~="hover"])': colorTokens.backgroundNeutralTint,
    },
    cursor: 'pointer',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color',
    transitionTimingFunction: motionTokens.easingStandard,
  },
})

export const cells = stylex.create({
  cell: {
    fontVariantNumeric: 'tabular-nums',
    justifySelf: 'stretch',
    minWidth: {
      default: 'var(--mw-grouped-list-cell-width, 0)',
      [IN_NARROW_LIST]: 'var(--mw-grouped-list-cell-narrow-width, var(--mw-grouped-list-cell-width, 0))',
    },
    paddingInlineStart: spaceTokens.size3,
  },
  hiding: {
    maxWidth: { default: null, [IN_NARROW_LIST]: 0 },
    overflow: 'hidden',
    paddingInlineStart: { default: spaceTokens.size3, [IN_NARROW_LIST]: 0 },
    visibility: { default: 'visible', [IN_NARROW_LIST]: 'hidden' },
  },
})

export const alignments = stylex.create({
  start: { textAlign: 'start' },
  center: { textAlign: 'center' },
  end: { textAlign: 'end' },
})

export const toggles = stylex.create({
  toggleRow: {
    alignItems: 'center',
    isolation: 'isolate',
    marginInline: `calc(${spaceTokens.size2} * -1)`,
    paddingInline: spaceTokens.size2,
  },
  compact: {
    alignItems: 'center',
    alignSelf: 'stretch',
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    color: colorTokens.textDefault,
    display: 'flex',
    marginInlineStart: `calc(${spaceTokens.size2} * -1)`,
    minHeight: dimensionTokens.heightLarge,
    minWidth: 0,
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size2,
    textAlign: 'start',
  },
  content: { display: 'flex', minWidth: 0 },
  mark: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: 'flex',
    gridColumnEnd: -1,
    justifyContent: 'end',
    paddingInlineStart: spaceTokens.size2,
  },
  chevron: {
    rotate: { default: '90deg', ':is([data-open] > * > *)': '-90deg' },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'rotate',
  },
})
