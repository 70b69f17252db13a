import * as stylex from '@stylexjs/stylex'

export const routeMarker = stylex.defineMarker()
export const workLineMarker = stylex.defineMarker()
