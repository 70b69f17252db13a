import * as stylex from '@stylexjs/stylex'

export const routeMarker = stylex.defineMarker()
