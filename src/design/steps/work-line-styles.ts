import * as stylex from '@stylexjs/stylex'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  iconSizeTokens,
  motionTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'
import { workLineMarker } from './steps.stylex.ts'

/** Where the label begins. */
const LABEL_START = `calc(${spaceTokens.size2} * 2 + ${iconSizeTokens.sizeWidthMedium})`

export const work = stylex.create({
  box: {
    // On a tint of the same strength muted text would be too weak.
    '--mw-work-line-tint': {
      default: colorTokens.backgroundNeutralTint,
      [stylex.when.ancestor(':is([data-open])', workLineMarker)]: colorTokens.backgroundNeutralTintFaint,
    },
    backgroundColor: { default: 'transparent', ':is([data-open])': 'var(--mw-work-line-tint)' },
    borderRadius: cornerTokens.cornerMedium,
    display: 'flex',
    flexDirection: 'column',
    margin: 0,
    // The tint reaches past the text.
    marginInline: `calc(${spaceTokens.size2} * -1)`,
    maxWidth: `calc(${dimensionTokens.widthReadingContent} + ${spaceTokens.size2} * 2)`,
    minWidth: 0,
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'background-color',
    width: `calc(100% + ${spaceTokens.size2} * 2)`,
  },
  row: {
    alignItems: 'start',
    color: colorTokens.textMuted,
    display: 'flex',
    gap: spaceTokens.size2,
    minHeight: dimensionTokens.heightSmall,
    paddingBlock: `calc((${dimensionTokens.heightSmall} - 1lh) / 2)`,
    paddingInline: spaceTokens.size2,
    position: 'relative',
    textAlign: 'start',
  },
  plain: { cursor: 'default', flexDirection: 'row' },
  slot: { minWidth: iconSizeTokens.sizeWidthMedium },
  label: { minWidth: 0 },
  growing: { flexBasis: 0, flexGrow: 1 },
  wrapping: { overflowWrap: 'anywhere' },
  cut: { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  content: {
    color: colorTokens.textMuted,
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1,
    overflowWrap: 'anywhere',
    paddingBlockEnd: spaceTokens.size2,
    paddingInlineEnd: spaceTokens.size2,
    paddingInlineStart: LABEL_START,
    whiteSpace: 'pre-wrap',
  },
  nested: {
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: 'solid',
    borderInlineStartWidth: strokeTokens.widthHairline,
    display: 'flex',
    flexDirection: 'column',
    marginBlockEnd: spaceTokens.size2,
    // Below the middle of the icon; the nested icons stand below the label.
    marginInlineStart: spaceTokens.size4,
    paddingInlineEnd: spaceTokens.size4,
    paddingInlineStart: `calc(${spaceTokens.size4} - ${strokeTokens.widthHairline})`,
  },
  done: { color: colorTokens.textSuccess },
  failed: { color: colorTokens.textDestructive },
  name: { color: colorTokens.textDefault, overflowWrap: 'anywhere' },
})
