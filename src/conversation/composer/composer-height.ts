import * as stylex from '@stylexjs/stylex'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'

/** How far the field of a message grows. In a low window, such as an enlarged one, the buttons and the chat need room. */
export const composerHeight = stylex.create({
  grows: {
    maxHeight: `min(${dimensionTokens.heightComposerMaximum}, 30vh, max(3rem, 100vh - 15rem))`,
    overflowY: 'auto',
  },
})
