/** Moves a scroll position by what has grown before it, even where the content has yet to become long enough. */
export function createScrollShift(position: () => number, moveTo: (position: number) => void) {
  /** What the browser cut off or rounded away, and where it left the position. */
  let missing = 0
  let leftAt = 0
  const by = (distance: number) => {
    const current = position()
    const target = current + distance + (current === leftAt ? missing : 0)
    moveTo(target)
    leftAt = position()
    missing = target - leftAt
  }
  const catchUp = () => {
    if (Math.abs(missing) >= 1 && position() === leftAt) by(0)
  }
  return {
    by,
    /** To be called once those who draw the content have been told. */
    settle: () => {
      catchUp()
      // React draws at the end of the turn.
      queueMicrotask(() => {
        catchUp()
        if (Math.abs(missing) >= 1) missing = 0
      })
    },
  }
}
