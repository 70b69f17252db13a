import * as stylex from '@stylexjs/stylex'

/** Around a thread's row and its menu. */
export const threadItemMarker = stylex.defineMarker()
