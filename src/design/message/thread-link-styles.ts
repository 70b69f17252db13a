import * as stylex from '@stylexjs/stylex'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  opacityTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'

const ENABLED = ':not(:disabled, [data-disabled]:not([data-disabled="false"]))'
const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]))'
const HOVERED = `:is(:hover, [data-preview~="hover"]):not(:active, [data-preview~="active"])${ENABLED}`
const PRESSED = `:is(:active, [data-preview~="active"])${ENABLED}`

export const threads = stylex.create({
  link: {
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    color: colorTokens.textDefault,
    cursor: { default: 'pointer', [DISABLED]: 'not-allowed' },
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1,
    justifyContent: 'center',
    margin: 0,
    minWidth: 0,
    opacity: { default: 1, [DISABLED]: opacityTokens.contentDisabled },
    paddingInline: spaceTokens.size3,
    textAlign: 'start',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color',
  },
  line: { alignItems: 'center', alignSelf: 'stretch', display: 'flex', gap: spaceTokens.size2, minWidth: 0 },
  latest: { gap: spaceTokens.size1_5 },
  text: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  quiet: { color: colorTokens.textMuted, flexShrink: 0 },
  muted: { color: colorTokens.textMuted },
  ahead: { marginInlineStart: 'auto', rotate: { default: 'none', ':is(:dir(rtl))': '180deg' } },
  media: { display: 'flex', flexShrink: 0 },
  author: { flexShrink: 0 },
})

export const variants = stylex.create({
  quiet: {
    alignItems: 'start',
    backgroundColor: {
      default: colorTokens.backgroundNeutralTint,
      [HOVERED]: colorTokens.backgroundNeutralTintHover,
      [PRESSED]: colorTokens.backgroundNeutralTintHover,
    },
    maxWidth: `min(100%, ${dimensionTokens.widthThreadPreview})`,
    paddingBlock: spaceTokens.size2,
    width: 'fit-content',
  },
  outline: {
    alignItems: 'stretch',
    backgroundColor: {
      default: 'transparent',
      [HOVERED]: colorTokens.backgroundNeutralTint,
      [PRESSED]: colorTokens.backgroundNeutralTintHover,
    },
    borderColor: colorTokens.borderDefault,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    minHeight: dimensionTokens.heightLarge,
    paddingBlock: spaceTokens.size1_5,
    width: '100%',
  },
})
