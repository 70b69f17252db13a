import * as stylex from '@stylexjs/stylex'
import { calloutMarker } from '../tokens/markers.stylex.ts'
import { colorTokens, cornerTokens, dimensionTokens, iconSizeTokens, spaceTokens } from '../tokens/tokens.stylex.ts'

const INSET = 'var(--mw-fold-line-inset)'
/** Centres the first line in the height of a small control. */
const BLOCK_PADDING = `calc((${dimensionTokens.heightSmall} - 1lh) / 2)`

/** Takes away the room above capitals and below the baseline. */
const TRIMMED = `calc((1cap - ${dimensionTokens.heightSmall}) / 2)`

export const fold = stylex.create({
  line: {
    '--mw-fold-line-inset': {
      default: spaceTokens.size2,
      ':has([data-slot="fold-line-mark"])': `calc(${spaceTokens.size2} * 2 + ${iconSizeTokens.sizeWidthMedium})`,
    },
    '--mw-fold-line-muted': {
      default: colorTokens.textMuted,
      [stylex.when.ancestor(':is(*)', calloutMarker)]: 'currentColor',
    },
    '--mw-fold-line-space': { default: '0px', ':is(p ~ *)': spaceTokens.size2 },
    borderRadius: cornerTokens.cornerMedium,
    display: 'flex',
    flexDirection: 'column',
    gridColumn: { default: null, [stylex.when.ancestor(':is(*)', calloutMarker)]: 'text' },
    // In a callout the text stands as far from its neighbours as that of a description.
    marginBlockEnd: { default: 0, [stylex.when.ancestor(':is(*)', calloutMarker)]: TRIMMED },
    marginBlockStart: {
      default: 0,
      [stylex.when.ancestor(':is(*)', calloutMarker)]: `calc(var(--mw-fold-line-space) + ${TRIMMED})`,
    },
    marginInline: `calc(${spaceTokens.size2} * -1)`,
    maxWidth: `calc(${dimensionTokens.widthReadingContent} + ${spaceTokens.size2} * 2)`,
    minWidth: 0,
    position: 'relative',
    width: `calc(100% + ${spaceTokens.size2} * 2)`,
  },
  header: {
    color: 'var(--mw-fold-line-muted)',
    display: 'block',
    minHeight: dimensionTokens.heightSmall,
    position: 'relative',
    textAlign: 'start',
  },
  text: {
    display: 'block',
    overflowWrap: 'anywhere',
    paddingBlock: BLOCK_PADDING,
    paddingInlineEnd: spaceTokens.size2,
    paddingInlineStart: INSET,
  },
  mark: {
    alignItems: 'center',
    display: 'flex',
    height: '1lh',
    insetBlockStart: BLOCK_PADDING,
    insetInlineStart: spaceTokens.size2,
    position: 'absolute',
  },
  wrapping: { overflowWrap: 'anywhere', textAlign: 'start' },
  time: { display: 'inline-block', lineHeight: '1lh', verticalAlign: 'top' },
  content: {
    color: 'var(--mw-fold-line-muted)',
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1,
    overflowWrap: 'anywhere',
    paddingBlockEnd: spaceTokens.size2,
    paddingInlineEnd: spaceTokens.size2,
    paddingInlineStart: INSET,
    whiteSpace: 'pre-line',
  },
})
