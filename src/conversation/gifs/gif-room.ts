import * as stylex from '@stylexjs/stylex'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'

/** The room that a GIF takes in a message, also before it is there. */
export const gifRoom = stylex.create({
  sized: (width: number, ratio: number) => ({
    aspectRatio: ratio,
    maxWidth: '100%',
    width: `min(${width}px, ${dimensionTokens.widthMediaMaximum}, ${dimensionTokens.heightMediaMaximum} * ${ratio})`,
  }),
})
