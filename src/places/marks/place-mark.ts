import type { MarkIconKey } from './mark-icons.ts'

/** What tells a server, channel, chat, thread or project apart wherever it is named. It has at least one of the two. */
export type PlaceMark = { readonly icon?: MarkIconKey; readonly color?: MarkColor }

export const markColors = ['gray', 'red', 'orange', 'amber', 'green', 'teal', 'blue', 'violet', 'pink'] as const
export type MarkColor = (typeof markColors)[number]

/** A mark with neither icon nor colour is none. */
export const markOf = (icon: MarkIconKey | undefined, color: MarkColor | undefined): PlaceMark | undefined =>
  icon || color ? { ...(icon && { icon }), ...(color && { color }) } : undefined
