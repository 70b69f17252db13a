import * as stylex from '@stylexjs/stylex'

export const reactionsMarker = stylex.defineMarker()
export const typingMarker = stylex.defineMarker()
