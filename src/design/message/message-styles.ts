import * as stylex from '@stylexjs/stylex'
import { rowMarker } from '../tokens/markers.stylex.ts'
import {
  avatarSizeTokens,
  colorTokens,
  cornerTokens,
  motionTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'

/** The row is so narrow that the picture stands in the first line. */
const NARROW = '@container message (max-width: 30rem)'

/** A text field always looks focused by the keyboard to the browser, so `data-keyboard-focus` tells. */
const KEYBOARD_FOCUS = ':is(:focus-visible:not(input, textarea, [contenteditable]), [data-keyboard-focus])'
const HOLDS_KEYBOARD_FOCUS = `:has(${KEYBOARD_FOCUS})`
const ENGAGED = ':is(:hover, :focus-within, [data-preview~="hover"])'
const POINTED_AT = `:is(:hover, [data-preview~="hover"], ${HOLDS_KEYBOARD_FOCUS})`

export const rows = stylex.create({
  row: {
    containerName: 'message',
    containerType: 'inline-size',
    display: 'grid',
    gridTemplateColumns: 'minmax(0, 1fr)',
    minWidth: 0,
    // The layer behind the row shows the focus, in its own shape.
    outlineStyle: 'none',
    position: 'relative',
  },
  columns: {
    alignItems: 'start',
    columnGap: spaceTokens.size4,
    gridTemplateColumns: `${avatarSizeTokens.sizeDiameterDefault} minmax(0, 1fr)`,
    paddingInline: spaceTokens.size4,
  },
  continuation: { marginBlockStart: `calc(${spaceTokens.size1} * -1)` },
})

export const highlights = stylex.create({
  layer: {
    backgroundColor: {
      default: 'transparent',
      [stylex.when.ancestor(HOLDS_KEYBOARD_FOCUS, rowMarker)]: colorTokens.backgroundNeutralTint,
    },
    borderRadius: cornerTokens.cornerMedium,
    insetBlock: `calc(${spaceTokens.size0_5} * -1)`,
    insetInline: spaceTokens.size2,
    outlineColor: colorTokens.outlineFocus,
    outlineStyle: {
      default: 'none',
      [stylex.when.ancestor(':is(:focus-visible, [data-preview~="focus"])', rowMarker)]: 'solid',
    },
    outlineWidth: strokeTokens.widthOutline,
    pointerEvents: 'none',
    position: 'absolute',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color',
    zIndex: -1,
  },
  beyond: { insetInline: `calc(${spaceTokens.size2} * -1)` },
  shown: {
    backgroundColor: { default: colorTokens.backgroundAccentTint, '@media (forced-colors: active)': 'Highlight' },
  },
  fading: { backgroundColor: 'transparent', transitionDuration: motionTokens.durationHighlight },
})

const FIRST_LINE = 'var(--mw-semantic-font-line-height-reading)'

export const columns = stylex.create({
  aside: {
    // What stands in it is as large as it is.
    [avatarSizeTokens.sizeDiameterDefault]: { default: null, [NARROW]: avatarSizeTokens.sizeDiameterSmall },
    alignSelf: 'start',
    containerName: 'message-avatar',
    containerType: 'inline-size',
    display: 'block',
    gridColumn: { default: '1', [NARROW]: '1 / -1' },
    gridRow: 1,
    position: 'relative',
    width: avatarSizeTokens.sizeDiameterDefault,
    zIndex: 1,
  },
  body: {
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1,
    gridColumn: { default: '2', [NARROW]: '1 / -1' },
    gridRow: 1,
    minWidth: 0,
    overflowWrap: 'anywhere',
  },
  wide: { gridColumn: '1 / -1' },
  atEnd: { alignItems: 'end' },
  time: {
    alignSelf: 'start',
    backgroundColor: { default: null, [NARROW]: colorTokens.backgroundRaised },
    borderRadius: cornerTokens.cornerSmall,
    gridColumn: { default: '1', [NARROW]: '1 / -1' },
    gridRow: 1,
    justifySelf: 'end',
    lineHeight: FIRST_LINE,
    opacity: { default: 0, [stylex.when.ancestor(ENGAGED, rowMarker)]: 1 },
    paddingInline: { default: 0, [NARROW]: spaceTokens.size1 },
    pointerEvents: { default: 'none', [stylex.when.ancestor(POINTED_AT, rowMarker)]: 'auto' },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'opacity',
    userSelect: 'none', // nobody copies what they don't see
    zIndex: 1,
  },
})

export const texts = stylex.create({
  header: {
    alignItems: 'center',
    columnGap: spaceTokens.size2,
    display: 'flex',
    flexWrap: 'wrap',
    // It belongs to the text, from which the body would keep it apart.
    marginBlockEnd: `calc(${spaceTokens.size1} * -1)`,
    minHeight: { default: null, [NARROW]: avatarSizeTokens.sizeDiameterSmall },
    minWidth: 0,
    paddingInlineStart: {
      default: 0,
      [NARROW]: `calc(${avatarSizeTokens.sizeDiameterSmall} + ${spaceTokens.size2})`,
    },
  },
  label: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    columnGap: spaceTokens.size2,
    display: 'flex',
    flexWrap: 'wrap',
    minWidth: 0,
  },
  bubble: {
    backgroundColor: colorTokens.backgroundPanel,
    borderRadius: cornerTokens.cornerExtraLarge,
    maxWidth: '80%',
    paddingBlock: spaceTokens.size2,
    paddingInline: spaceTokens.size3,
    width: 'fit-content',
  },
  ownBubble: { backgroundColor: colorTokens.backgroundNeutralTint },
})

const HOVERED = ':is(:hover, [data-preview~="hover"]):not(:disabled, [data-disabled]:not([data-disabled="false"]))'

export const authors = stylex.create({
  author: {
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'none',
    color: colorTokens.textDefault,
    cursor: 'pointer',
    margin: 0,
    minWidth: 0,
    overflowWrap: 'anywhere',
    padding: 0,
    textAlign: 'start',
    textDecoration: {
      default: 'none',
      [HOVERED]: 'underline from-font',
    },
    textUnderlineOffset: spaceTokens.size0_5,
  },
  inLabel: { color: 'inherit' },
})

export const lists = stylex.create({
  list: { display: 'flex', flexDirection: 'column', minWidth: 0 },
  default: { gap: spaceTokens.size6 },
  labeled: { gap: spaceTokens.size8 },
  group: { gap: spaceTokens.size2 },
})
