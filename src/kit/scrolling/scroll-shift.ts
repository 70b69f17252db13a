/** Moves a scroll position by what has grown before it, even where the content has yet to become long enough. */
export function createScrollShift(read: () => number, moveTo: (position: number) => void) {
  /** What the browser cut off or rounded away, and where it left the position. */
  let missing = 0
  let leftAt = 0
  /** Where the view is, or will be once the content is drawn. */
  const position = () => {
    const current = read()
    return current === leftAt ? current + missing : current
  }
  const by = (distance: number) => {
    const target = position() + distance
    moveTo(target)
    leftAt = read()
    missing = target - leftAt
  }
  const catchUp = () => {
    if (Math.abs(missing) >= 1 && read() === leftAt) by(0)
  }
  return {
    position,
    by,
    /** To be called once those who draw the content have been told. */
    settle: (onEnd: () => void) => {
      catchUp()
      // React draws at the end of the turn.
      queueMicrotask(() => {
        catchUp()
        if (Math.abs(missing) < 1) return
        missing = 0
        onEnd()
      })
    },
  }
}
