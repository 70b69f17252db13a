import { type ComponentContext, kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import type { Axis } from './axis-geometry.ts'

/** When the scrollbars show, where there is something to scroll. */
export type ScrollAreaType = 'hover' | 'scroll' | 'auto' | 'always'

export const scrollAreaOptions = {
  type: kind<ScrollAreaType>('string'),
  scrollHideDelay: 'number',
  stickToEnd: 'boolean',
  controller: 'value',
} as const
type ScrollAreaOptions = OptionValues<typeof scrollAreaOptions>

export type ScrollAreaState = {
  type: ScrollAreaType
  /** How long scrollbars stay after the reason to show them has ended. */
  scrollHideDelay: number
  stickToEnd: boolean
  /** How many scrollbar parts there are. */
  scrollbarsX: number
  scrollbarsY: number
  /** The viewport has been measured. */
  counted: boolean
  overflowX: boolean
  overflowY: boolean
  atXStart: boolean
  atXEnd: boolean
  atYStart: boolean
  atYEnd: boolean
  scrollingX: boolean
  scrollingY: boolean
  hovering: boolean
  visibleX: boolean
  visibleY: boolean
  /** The axis whose thumb is being dragged. */
  dragging: Axis | null
  /** The view is held at the end. */
  sticking: boolean
}
export type ScrollAreaContext = ComponentContext<typeof scrollAreaOptions, ScrollAreaState>

export const LIVE_KEYS = [
  'atXStart',
  'atXEnd',
  'atYStart',
  'atYEnd',
  'scrollingX',
  'scrollingY',
  'hovering',
  'visibleX',
  'visibleY',
  'dragging',
  'sticking',
] as const

/** The state keys that belong to an axis. */
export const KEYS_OF = {
  x: {
    scrollbars: 'scrollbarsX',
    overflow: 'overflowX',
    atStart: 'atXStart',
    atEnd: 'atXEnd',
    scrolling: 'scrollingX',
    visible: 'visibleX',
  },
  y: {
    scrollbars: 'scrollbarsY',
    overflow: 'overflowY',
    atStart: 'atYStart',
    atEnd: 'atYEnd',
    scrolling: 'scrollingY',
    visible: 'visibleY',
  },
} as const

export const AXES = ['x', 'y'] as const

export const settingsOf = ({ type = 'hover', scrollHideDelay = 600, stickToEnd = false }: ScrollAreaOptions) => ({
  type,
  scrollHideDelay,
  stickToEnd,
})

export const initialState = (options: ScrollAreaOptions): ScrollAreaState => ({
  ...settingsOf(options),
  scrollbarsX: 0,
  scrollbarsY: 0,
  counted: false,
  overflowX: false,
  overflowY: false,
  atXStart: true,
  atXEnd: true,
  atYStart: true,
  atYEnd: true,
  scrollingX: false,
  scrollingY: false,
  hovering: false,
  visibleX: false,
  visibleY: false,
  dragging: null,
  sticking: options.stickToEnd ?? false,
})

/** The axis that "start" and "end" mean. */
export const mainAxis = ({ overflowX, overflowY }: Pick<ScrollAreaState, 'overflowX' | 'overflowY'>): Axis =>
  overflowX && !overflowY ? 'x' : 'y'
