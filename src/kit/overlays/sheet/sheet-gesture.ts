import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { claimsScroll, dragContent, releaseContent, scrolledOn } from './content-scroll.ts'
import { flingTarget, nearestIndex } from './fling-target.ts'
import {
  type DraggingState,
  type MoveEvent,
  NO_EFFECTS,
  type SheetConfig,
  type SheetEffect,
  type SheetEvent,
  type SheetGestureState,
  type SheetTransition,
} from './sheet-gesture-state.ts'
import { releaseScale, resistedExtent, unresistedExtent } from './sheet-resistance.ts'
import { springMotion } from './spring.ts'

type Motion = { readonly extent: number; readonly velocity: number }
type Settling = {
  /** -1 closes the sheet. */
  readonly targetIndex: number
  readonly motion: Motion
  readonly time: number
  readonly reason: ChangeReason
  readonly outcome?: SheetEffect
}

/** How fast a nudge moves the sheet towards closing. */
const NUDGE_PX_PER_MS = 1
const CLOSED_PX = 1

/** What an event makes of a sheet, and what has to be done on the page for it. */
export function reduceSheetGesture(state: SheetGestureState, event: SheetEvent, config: SheetConfig): SheetTransition {
  switch (event.type) {
    case 'down':
      return press(state, event, config)
    case 'move':
      return move(state, event, config)
    case 'up':
      return release(state, event, config)
    case 'settled':
      if (state.phase !== 'settling') return only(state)
      return only({ phase: 'idle', extent: state.to, restingIndex: state.targetIndex })
    case 'rest':
      return rest(state, event.extent, config)
    case 'snap-to': {
      const targetIndex = config.snapPoints.findIndex(({ id }) => id === event.id)
      if (targetIndex === -1 || state.phase === 'dragging') return only(state)
      const { time, reason } = event
      return settle(state, { targetIndex, motion: motionAt(state, time), time, reason }, config)
    }
    case 'nudge': {
      const { phase, extent, restingIndex } = state
      if (phase !== 'idle' || restingIndex < 0) return only(state)
      const motion = { extent, velocity: -NUDGE_PX_PER_MS }
      return settle(state, { targetIndex: restingIndex, motion, time: event.time, reason: 'imperative' }, config)
    }
    case 'close': {
      const { time } = event
      const outcome = { type: 'dismiss', reason: 'imperative' } as const
      const motion = motionAt(state, time)
      return settle(state, { targetIndex: -1, motion, time, reason: 'imperative', outcome }, config)
    }
  }
}

const only = (state: SheetGestureState): SheetTransition => ({ state, effects: NO_EFFECTS })

function press(
  state: SheetGestureState,
  { time, x, y, pointer }: Extract<SheetEvent, { type: 'down' }>,
  config: SheetConfig,
): SheetTransition {
  const { restingIndex } = state
  if (state.phase === 'idle' && restingIndex >= 0) {
    const slop = pointer === 'mouse' ? config.physics.mouseSlop : config.physics.touchSlop
    return only({ phase: 'pending', extent: state.extent, restingIndex, originX: x, originY: y, slop })
  }
  if (state.phase !== 'settling') return only(state)
  // The pointer catches the sheet where it is.
  const { extent } = motionAt(state, time)
  const anchorExtent = unresistedExtent(extent, config)
  return {
    state: { phase: 'dragging', extent, restingIndex, anchorY: y, anchorExtent, lastY: y, isScrollingContent: false },
    effects: [{ type: 'move', extent }],
  }
}

function move(state: SheetGestureState, event: MoveEvent, config: SheetConfig): SheetTransition {
  if (state.phase === 'scrolling') return only(scrolledOn(state, event))
  if (state.phase === 'dragging') return drag(state, event, config)
  if (state.phase !== 'pending') return only(state)
  const { extent, restingIndex, originX, originY, slop } = state
  const { y } = event
  const across = Math.abs(event.x - originX)
  const along = Math.abs(y - originY)
  if (Math.max(across, along) < slop) return only(state)
  if (across > along) return only({ phase: 'idle', extent, restingIndex })
  const towardMore = y < originY
  if (claimsScroll(extent, event, towardMore, config)) {
    return only({ phase: 'scrolling', extent, restingIndex, lastY: y })
  }
  const anchorY = originY + (towardMore ? -slop : slop)
  const started = { phase: 'dragging', extent, restingIndex, anchorY, anchorExtent: extent } as const
  return follow({ ...started, lastY: y, isScrollingContent: false }, y, config)
}

function drag(state: DraggingState, event: MoveEvent, config: SheetConfig): SheetTransition {
  const { extent, lastY, isScrollingContent } = state
  const anchored = isScrollingContent ? { ...state, anchorY: lastY, anchorExtent: extent } : state
  const raw = anchored.anchorExtent + anchored.anchorY - event.y
  return dragContent(state, event, raw, config) ?? follow(anchored, event.y, config)
}

/** Moves the sheet with the pointer. */
function follow(state: DraggingState, y: number, config: SheetConfig): SheetTransition {
  const extent = resistedExtent(state.anchorExtent + state.anchorY - y, config)
  return {
    state: { ...state, extent, lastY: y, isScrollingContent: false },
    effects: [{ type: 'move', extent }],
  }
}

function release(
  state: SheetGestureState,
  { time, velocity }: Extract<SheetEvent, { type: 'up' }>,
  config: SheetConfig,
): SheetTransition {
  const { phase, extent, restingIndex } = state
  if (phase === 'pending' || phase === 'scrolling') return only({ phase: 'idle', extent, restingIndex })
  if (phase !== 'dragging') return only(state)
  if (state.isScrollingContent) return releaseContent(state, velocity, config)

  const { projectionRate: rate, minFlingVelocity, skipSnapPoints } = config.physics
  const candidates = [0, ...config.snapPoints.map(point => point.extent)]
  const targetOf = (thrown: Motion) =>
    flingTarget({ ...thrown, candidates, rate, minFlingVelocity, skipSnapPoints }) - 1
  const motion = { extent, velocity: -velocity * releaseScale(extent, config) }
  const targetIndex = targetOf(motion)
  const settling = { targetIndex, motion, time, reason: 'swipe' } as const
  if (config.dismissible) {
    const outcome = targetIndex < 0 ? ({ type: 'dismiss', reason: 'swipe' } as const) : undefined
    return settle(state, { ...settling, outcome }, config)
  }
  // Resistance hides how far and how fast somebody pulled who wanted the sheet gone.
  const pulled = { extent: state.anchorExtent + state.anchorY - state.lastY, velocity: -velocity }
  if (targetOf(pulled) >= 0) return settle(state, { ...settling, targetIndex: Math.max(0, targetIndex) }, config)
  const outcome = { type: 'attempt-dismiss', reason: 'swipe' } as const
  return settle(state, { ...settling, targetIndex: 0, outcome }, config)
}

/** The browser moved the sheet, and has brought it to rest. */
function rest(state: SheetGestureState, extent: number, { snapPoints, dismissible }: SheetConfig): SheetTransition {
  if (extent < CLOSED_PX && dismissible) {
    return { state: { phase: 'idle', extent: 0, restingIndex: -1 }, effects: [{ type: 'dismiss', reason: 'swipe' }] }
  }
  const extents = snapPoints.map(point => point.extent)
  const restingIndex = nearestIndex(extents, extent)
  const { id = '' } = snapPoints[restingIndex] ?? {}
  return {
    state: { phase: 'idle', extent, restingIndex },
    effects: restingIndex === state.restingIndex ? NO_EFFECTS : [{ type: 'snap', id, reason: 'swipe' }],
  }
}

/** Lets the sheet go to a snap point, or close, by itself. */
function settle(
  { restingIndex }: SheetGestureState,
  { targetIndex, motion, time, reason, outcome }: Settling,
  { snapPoints, physics }: SheetConfig,
): SheetTransition {
  const { extent, velocity } = motion
  const target = snapPoints[targetIndex]
  const isFling = Math.abs(velocity) >= physics.minFlingVelocity
  const way = {
    from: extent,
    to: target?.extent ?? 0,
    velocity,
    response: physics.response,
    dampingRatio: isFling ? physics.momentumDampingRatio : physics.dampingRatio,
  }
  const effects: SheetEffect[] = [{ type: 'settle', ...way }]
  if (target && targetIndex !== restingIndex) effects.push({ type: 'snap', id: target.id, reason })
  if (outcome) effects.push(outcome)
  return { state: { phase: 'settling', extent, restingIndex, targetIndex, ...way, startTime: time }, effects }
}

function motionAt(state: SheetGestureState, time: number): Motion {
  if (state.phase !== 'settling') return { extent: state.extent, velocity: 0 }
  const { from, to, response, dampingRatio, startTime } = state
  const spring = springMotion(response, dampingRatio, from - to, state.velocity)
  const elapsed = Math.max(0, time - startTime)
  return { extent: to + spring.position(elapsed), velocity: spring.velocity(elapsed) }
}
