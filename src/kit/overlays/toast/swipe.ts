import type { DragTracker } from '#kit/behaviours/drag-tracker.ts'
import { createVelocityTracker } from '#kit/behaviours/velocity.ts'

export type SwipeDirection = 'up' | 'down' | 'left' | 'right'
type Axis = 'x' | 'y'
type Point = { readonly x: number; readonly y: number }
export type SwipeCallbacks = {
  readonly onStart: (axis: Axis) => void
  readonly onMove: (offset: Point) => void
  /** Gets the direction when the swipe went far or fast enough. */
  readonly onEnd: (direction: SwipeDirection | undefined, event: PointerEvent) => void
}

const START_PX = 8
const DISMISS_PX = 40
const FLICK_PX_PER_MS = 0.3
const DAMPING_PX = 4

const directions: { readonly [direction in SwipeDirection]: { readonly axis: Axis; readonly sign: 1 | -1 } } = {
  up: { axis: 'y', sign: -1 },
  down: { axis: 'y', sign: 1 },
  left: { axis: 'x', sign: -1 },
  right: { axis: 'x', sign: 1 },
}

/** Follows a press that may become a swipe in one of the directions. */
export function trackSwipe(
  tracker: DragTracker,
  element: HTMLElement,
  down: PointerEvent,
  allowed: readonly SwipeDirection[],
  { onStart, onMove, onEnd }: SwipeCallbacks,
) {
  const velocities = { x: createVelocityTracker(), y: createVelocityTracker() }
  const origin = { x: down.clientX, y: down.clientY }
  let axis: Axis = 'x'
  const addSample = ({ timeStamp, clientX, clientY }: PointerEvent) => {
    velocities.x.add(timeStamp, clientX)
    velocities.y.add(timeStamp, clientY)
  }
  const offsetOf = ({ clientX, clientY }: PointerEvent) => (axis === 'x' ? clientX - origin.x : clientY - origin.y)

  addSample(down)
  tracker.startOnMove(element, down, {
    pick: event => {
      const x = event.clientX - origin.x
      const y = event.clientY - origin.y
      if (Math.hypot(x, y) < START_PX) return undefined
      axis = Math.abs(x) > Math.abs(y) ? 'x' : 'y'
      if (!allowed.some(direction => directions[direction].axis === axis)) return false
      addSample(event)
      onStart(axis)
      return true
    },
    onMove: ({ event }) => {
      addSample(event)
      const offset = dampedOffset(offsetOf(event), axis, allowed)
      onMove(axis === 'x' ? { x: offset, y: 0 } : { x: 0, y: offset })
    },
    onEnd: (event, cancelled) => {
      const velocity = velocities[axis].velocity(event.timeStamp)
      onEnd(cancelled ? undefined : swipeDirection(offsetOf(event), velocity, axis, allowed), event)
    },
  })
}

/** The way in a direction that isn't allowed gets ever harder. */
export function dampedOffset(offset: number, axis: Axis, allowed: readonly SwipeDirection[]): number {
  const isAllowed = allowed.some(direction => distanceAlong(direction, offset, axis) > 0)
  return isAllowed ? offset : Math.sign(offset) * DAMPING_PX * Math.log(1 + Math.abs(offset) / DAMPING_PX)
}

/** The first direction in which the offset is far enough, or the swipe fast enough. */
export const swipeDirection = (offset: number, velocity: number, axis: Axis, allowed: readonly SwipeDirection[]) =>
  allowed.find(direction => {
    const distance = distanceAlong(direction, offset, axis)
    const isFlick = distanceAlong(direction, velocity, axis) >= FLICK_PX_PER_MS
    return distance >= DISMISS_PX || (distance > START_PX && isFlick)
  })

function distanceAlong(direction: SwipeDirection, offset: number, axis: Axis): number {
  const { axis: own, sign } = directions[direction]
  return own === axis ? sign * offset : 0
}
