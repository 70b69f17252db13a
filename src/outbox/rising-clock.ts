/**
 * Tells times that rise with every call, also within one millisecond and after the computer's clock was set back.
 * An answer is later than `heard`, a time that came from another window or from storage.
 */
export function risingClock(): (heard?: number) => number {
  let last = 0
  return (heard = 0) => (last = Math.max(last + 1, heard + 1, Date.now()))
}
