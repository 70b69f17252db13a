import type {
  DraggingState,
  MoveEvent,
  SheetConfig,
  SheetEffect,
  SheetGestureState,
  SheetTransition,
} from './sheet-gesture-state.ts'
import { NO_EFFECTS } from './sheet-gesture-state.ts'
import { largestExtent } from './sheet-resistance.ts'

type StateOf<Phase> = Extract<SheetGestureState, { readonly phase: Phase }>
type ScrollQuestion = {
  /** The pointer moves to see more of what is below. */
  readonly towardMore: boolean
  readonly scrollAtStart: boolean
  readonly atLargest: boolean
  readonly expandOnScroll: boolean
}

const AT_PX = 0.5

/** Whether a move over scrollable content moves the sheet or the content. */
export function whoScrolls({ towardMore, scrollAtStart, atLargest, expandOnScroll }: ScrollQuestion) {
  const isSheet = towardMore ? !atLargest && expandOnScroll : scrollAtStart
  return isSheet ? 'sheet' : 'scroll'
}

/** The same for a move of the pointer that has just begun. */
export const claimsScroll = (extent: number, { scroll }: MoveEvent, towardMore: boolean, config: SheetConfig) =>
  scroll !== undefined &&
  whoScrolls({
    towardMore,
    scrollAtStart: scroll.atStart,
    atLargest: extent >= largestExtent(config) - AT_PX,
    expandOnScroll: config.expandOnScroll,
  }) === 'scroll'

/** Content that has come back to its start hands the pointer to the sheet. */
export function scrolledOn(state: StateOf<'scrolling'>, { y, scroll }: MoveEvent): SheetGestureState {
  const { extent, restingIndex } = state
  if (y <= state.lastY || !scroll?.atStart) return { ...state, lastY: y }
  return {
    phase: 'dragging',
    extent,
    restingIndex,
    anchorY: y,
    anchorExtent: extent,
    lastY: y,
    isScrollingContent: false,
  }
}

/** What the content takes of a drag; `raw` is the extent that the sheet would have without resistance. */
export function dragContent(
  state: DraggingState,
  { y, scroll }: MoveEvent,
  raw: number,
  config: SheetConfig,
): SheetTransition | undefined {
  if (!scroll) return undefined
  const delta = state.lastY - y
  const isAtEnd = delta > 0 ? scroll.atEnd : scroll.atStart
  if (isAtEnd) return undefined
  if (state.isScrollingContent) return { state: { ...state, lastY: y }, effects: [{ type: 'scroll', delta }] }
  const largest = largestExtent(config)
  if (delta <= 0 || raw <= largest || state.extent > largest) return undefined
  const effects: SheetEffect[] = state.extent === largest ? [] : [{ type: 'move', extent: largest }]
  return {
    state: { ...state, extent: largest, anchorY: y, anchorExtent: largest, lastY: y, isScrollingContent: true },
    effects: [...effects, { type: 'scroll', delta: raw - largest }],
  }
}

/** A drag that ends while it scrolls the content gives it its speed. */
export function releaseContent(state: DraggingState, velocity: number, { snapPoints }: SheetConfig): SheetTransition {
  const last = snapPoints.length - 1
  const { id = '' } = snapPoints[last] ?? {}
  return {
    state: { phase: 'idle', extent: state.extent, restingIndex: last },
    effects: [
      { type: 'fling-scroll', velocity: -velocity },
      ...(state.restingIndex === last ? NO_EFFECTS : [{ type: 'snap' as const, id, reason: 'swipe' as const }]),
    ],
  }
}
