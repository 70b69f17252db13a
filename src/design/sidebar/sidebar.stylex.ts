import * as stylex from '@stylexjs/stylex'

/** On each item of a sidebar's menu, so that what lies in it can show up under the pointer. */
export const sidebarItemMarker = stylex.defineMarker()
