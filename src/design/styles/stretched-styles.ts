import * as stylex from '@stylexjs/stylex'
import { colorTokens, cornerTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

/** For a button or link that is a text: all of the positioned element around it takes its presses. */
export const stretchedStyles = stylex.create({
  over: {
    '::after': {
      borderRadius: cornerTokens.cornerMedium,
      content: '""',
      inset: 0,
      outlineColor: colorTokens.outlineFocus,
      outlineOffset: strokeTokens.offsetOutline,
      outlineStyle: { default: 'none', ':is(:focus-visible, [data-preview~="focus"])': 'solid' },
      outlineWidth: strokeTokens.widthOutline,
      position: 'absolute',
    },
    backgroundColor: 'transparent',
    borderStyle: 'none',
    color: 'inherit',
    cursor: 'pointer',
    font: 'inherit',
    margin: 0,
    outline: 'none',
    padding: 0,
    textAlign: 'inherit',
    textDecoration: 'none',
  },
})
