/** How a sheet moves by itself, and how it follows a pointer. Speeds are in pixels a millisecond. */
export type SheetPhysics = {
  /** The period in seconds of the spring that brings the sheet to rest. */
  readonly response: number
  readonly dampingRatio: number
  /** The damping after a fling. */
  readonly momentumDampingRatio: number
  /** What is left of a fling's speed after a millisecond. */
  readonly projectionRate: number
  /** A slower release goes to the nearest place. */
  readonly minFlingVelocity: number
  /** Whether a fling may pass by snap points. */
  readonly skipSnapPoints: boolean
  /** How readily the sheet follows when it is pulled past its end, and how far at most. */
  readonly rubberBand: number
  /** The available size when left out. */
  readonly rubberBandDimension?: number
  /** How far a finger, or a mouse, moves before it is clear what it does. */
  readonly touchSlop: number
  readonly mouseSlop: number
  /** How much of its light the browser's theme colour loses. */
  readonly dim: number
  /** Milliseconds of the way that count for the speed of a release. */
  readonly velocityHorizon: number
}

export const ios: SheetPhysics = {
  response: 0.34,
  dampingRatio: 1,
  momentumDampingRatio: 0.88,
  projectionRate: 0.99,
  minFlingVelocity: 0.5,
  skipSnapPoints: true,
  rubberBand: 1.9,
  rubberBandDimension: 24,
  touchSlop: 8,
  mouseSlop: 4,
  dim: 0.2,
  velocityHorizon: 70,
}
