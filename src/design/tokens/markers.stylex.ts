import * as stylex from '@stylexjs/stylex'

// A marker has no look of its own: what lies inside the element that carries it can tell where it is.

export const calloutMarker = stylex.defineMarker()
export const cardMarker = stylex.defineMarker()
export const rowMarker = stylex.defineMarker()
