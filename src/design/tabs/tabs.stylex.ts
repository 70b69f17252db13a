import * as stylex from '@stylexjs/stylex'

/** A strip of tabs, of which the buttons beside it ask whether there is more. */
export const stripMarker = stylex.defineMarker()
