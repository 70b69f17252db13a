import * as stylex from '@stylexjs/stylex'
import { colorTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

const ring = (condition: string) => ({
  outlineColor: colorTokens.outlineFocus,
  outlineOffset: strokeTokens.offsetOutline,
  outlineStyle: { default: 'none', [condition]: 'solid' },
  outlineWidth: strokeTokens.widthOutline,
})

/** The focus ring. A text field always looks focused by the keyboard to the browser, so `data-keyboard-focus` tells. */
export const focusStyles = stylex.create({
  ring: ring(':is(:focus-visible, [data-preview~="focus"])'),
  within: ring(':has(:focus-visible)'),
  text: ring(':is([data-keyboard-focus], [data-preview~="focus"])'),
  textWithin: ring(':has(:is(input, textarea)[data-keyboard-focus])'),
  field: ring(':has(:is(input, textarea)[data-keyboard-focus], [data-preview~="focus"])'),
})
