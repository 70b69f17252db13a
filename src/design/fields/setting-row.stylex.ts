import * as stylex from '@stylexjs/stylex'

/** On the grid of a setting row: what its parts look like follows from what it holds. */
export const settingRowMarker = stylex.defineMarker()
