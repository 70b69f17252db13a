import * as stylex from '@stylexjs/stylex'

/** How far the edges of a scrolling strip fade. As lengths they can be animated. */
export const fadeTokens = stylex.defineVars({
  start: stylex.types.length('0px'),
  end: stylex.types.length('0px'),
})
