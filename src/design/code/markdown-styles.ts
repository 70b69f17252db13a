import * as stylex from '@stylexjs/stylex'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

const IN_PRE = ':is(pre *)'

export const markdown = stylex.create({
  article: {
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size2,
    marginInline: 'auto',
    maxWidth: dimensionTokens.widthReadingContent,
    overflowWrap: 'anywhere',
  },
  heading: {
    color: colorTokens.textDefault,
    fontWeight: 'var(--mw-semantic-font-weight-header)',
    margin: 0,
    marginBlockStart: { default: spaceTokens.size2, ':first-child': 0 },
    textWrap: 'balance',
  },
  p: { margin: 0 },
  list: { display: 'flow-root', margin: 0, paddingInlineStart: spaceTokens.size6 },
  ul: { listStyleType: 'disc' },
  ol: { listStyleType: 'decimal' },
  li: {
    '::marker': { color: colorTokens.textMuted },
    display: 'list-item',
    listStyleType: { default: null, ':is(.task-list-item)': 'none' },
    marginBlockStart: { default: spaceTokens.size1, ':first-child': 0 },
  },
  code: {
    backgroundColor: { default: colorTokens.backgroundNeutralTint, [IN_PRE]: 'transparent' },
    borderRadius: cornerTokens.cornerSmall,
    // Code reads from the left also within a text that doesn't.
    direction: 'ltr',
    overflowWrap: 'anywhere',
    paddingInline: { default: spaceTokens.size1, [IN_PRE]: 0 },
    unicodeBidi: 'isolate',
  },
  pre: {
    backgroundColor: colorTokens.backgroundMuted,
    borderRadius: cornerTokens.cornerMedium,
    direction: 'ltr',
    margin: 0,
    overflowX: 'auto',
    padding: spaceTokens.size3,
  },
  blockquote: {
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: 'solid',
    borderInlineStartWidth: strokeTokens.widthOutline,
    color: colorTokens.textMuted,
    margin: 0,
    paddingInlineStart: spaceTokens.size3,
  },
  a: {
    borderRadius: cornerTokens.cornerSmall,
    color: 'inherit',
    overflowWrap: 'anywhere',
    textDecoration: 'underline from-font',
    textUnderlineOffset: spaceTokens.size0_5,
  },
  hr: {
    borderWidth: 0,
    // The last one counts, so these follow.
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartStyle: 'solid',
    borderBlockStartWidth: strokeTokens.widthHairline,
    margin: 0,
    width: '100%',
  },
  img: { borderRadius: cornerTokens.cornerMedium, maxWidth: '100%' },
  table: { borderCollapse: 'collapse', display: 'block', maxWidth: '100%', overflowX: 'auto' },
  cell: {
    borderColor: colorTokens.borderDefault,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    // Breaking anywhere, a table breaks its short words before it scrolls. Only addresses and code may: they are long.
    overflowWrap: 'break-word',
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size2,
    textAlign: { default: 'start', ':is([align="center"])': 'center', ':is([align="right"])': 'end' },
  },
  th: { backgroundColor: colorTokens.backgroundNeutralTint, fontWeight: 'var(--mw-semantic-font-weight-header)' },
})
