import * as stylex from '@stylexjs/stylex'
import { colorTokens } from '../tokens/tokens.stylex.ts'

const styles = stylex.create({
  pane: {
    color: colorTokens.textDefault,
    flexBasis: 0,
    flexGrow: 1,
    flexShrink: 1,
    isolation: 'isolate',
    minHeight: 0,
    minWidth: 0,
    overflow: 'hidden',
    position: 'relative',
  },
  hiddenOnNarrow: { display: { default: null, '@media (max-width: 48rem)': 'none' } },
})

/** Takes the room that is left in its row, and keeps its layers to itself. */
export const paneStyle = styles.pane
export const hiddenOnNarrowStyle = styles.hiddenOnNarrow
