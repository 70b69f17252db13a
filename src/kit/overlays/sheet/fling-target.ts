/** Closer than this to a place, the sheet is there. */
const AT_PX = 0.5

type Fling = {
  /** The extents at which the sheet may come to rest, ascending. */
  readonly candidates: readonly number[]
  readonly extent: number
  /** Pixels a millisecond; positive makes the sheet larger. */
  readonly velocity: number
  /** What is left of the speed after a millisecond. */
  readonly rate: number
  readonly minFlingVelocity: number
  /** Whether a fling may pass by candidates. */
  readonly skipSnapPoints: boolean
}

/** The index of the candidate to which a released sheet goes. A fling reaches the next one at least. */
export function flingTarget({ candidates, extent, velocity, rate, minFlingVelocity, skipSnapPoints }: Fling): number {
  if (Math.abs(velocity) < minFlingVelocity) return nearestIndex(candidates, extent)
  const next = nextBeyond(candidates, extent, velocity)
  const projected = nearestIndex(candidates, extent + (velocity * rate) / (1 - rate))
  if (next === -1) return projected
  const isBeyond = velocity > 0 ? projected >= next : projected <= next
  return isBeyond && skipSnapPoints ? projected : next
}

/** The next candidate in the direction of the sign; -1 when there is none. */
export const nextBeyond = (candidates: readonly number[], extent: number, direction: number): number =>
  direction > 0
    ? candidates.findIndex(candidate => candidate > extent + AT_PX)
    : candidates.findLastIndex(candidate => candidate < extent - AT_PX)

export function nearestIndex(candidates: readonly number[], extent: number): number {
  const distances = candidates.map(candidate => Math.abs(candidate - extent))
  return distances.indexOf(Math.min(...distances))
}
