import * as stylex from '@stylexjs/stylex'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'

const styles = stylex.create({
  screen: {
    alignItems: 'center',
    boxSizing: 'border-box',
    display: 'flex',
    flexDirection: 'column',
    flexGrow: 1,
    gap: spaceTokens.size4,
    justifyContent: 'center',
    minHeight: 0,
    padding: spaceTokens.size6,
  },
})

/** Fills the frame and centres what it holds. */
export const wholeScreen = styles.screen
