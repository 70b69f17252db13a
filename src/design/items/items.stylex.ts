import * as stylex from '@stylexjs/stylex'

export const iconMediaMarker = stylex.defineMarker()
