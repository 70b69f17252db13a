const SINGULAR = 1e-9

/** The speed at the newest of the samples: the slope there of the parabola, or with few the line, that fits them. */
export function fitVelocity(
  times: ArrayLike<number>,
  positions: ArrayLike<number>,
  start = 0,
  end = times.length,
): number {
  const count = end - start
  if (count < 2) return 0
  const newest = times[end - 1] ?? 0
  /** Sums of the powers of the time, and of their products with the position. */
  let [t1, t2, t3, t4, x0, x1, x2] = [0, 0, 0, 0, 0, 0, 0]
  for (let index = start; index < end; index++) {
    const time = (times[index] ?? 0) - newest
    const position = positions[index] ?? 0
    const square = time * time
    t1 += time
    t2 += square
    t3 += square * time
    t4 += square * square
    x0 += position
    x1 += position * time
    x2 += position * square
  }
  if (count >= 4) {
    const determinant = determinantOf(count, t1, t2, t1, t2, t3, t2, t3, t4)
    if (Math.abs(determinant) >= SINGULAR) return determinantOf(count, x0, t2, t1, x1, t3, t2, x2, t4) / determinant
  }
  const spread = t2 - (t1 * t1) / count
  return spread === 0 ? 0 : (x1 - (t1 * x0) / count) / spread
}

const determinantOf = (
  a: number,
  b: number,
  c: number,
  d: number,
  e: number,
  f: number,
  g: number,
  h: number,
  i: number,
) => a * (e * i - f * h) - b * (d * i - f * g) + c * (d * h - e * g)

/** How fast something moves now, from the last moments of its way. */
export function createVelocityTracker({ horizon = 70, staleAfter = 40, maxSpeed = 8, capacity = 20 } = {}) {
  const buffer = () => new Float64Array(capacity)
  /** Rings: the newest sample overwrites the oldest. */
  const times = buffer()
  const positions = buffer()
  const recentTimes = buffer()
  const recentPositions = buffer()
  let count = 0
  let newest = -1
  const newestTime = () => times[newest] ?? -Infinity

  return {
    add: (time: number, position: number) => {
      if (count > 0 && time <= newestTime()) return
      newest = (newest + 1) % capacity
      times[newest] = time
      positions[newest] = position
      count = Math.min(count + 1, capacity)
    },
    velocity: (now: number): number => {
      if (count < 2 || now - newestTime() > staleAfter) return 0
      const since = newestTime() - horizon
      let recent = 0
      for (let age = count - 1; age >= 0; age--) {
        const index = (newest - age + capacity) % capacity
        const time = times[index] ?? 0
        if (time < since) continue
        recentTimes[recent] = time
        recentPositions[recent] = positions[index] ?? 0
        recent++
      }
      return Math.max(-maxSpeed, Math.min(maxSpeed, fitVelocity(recentTimes, recentPositions, 0, recent)))
    },
    reset: () => {
      count = 0
    },
  }
}
