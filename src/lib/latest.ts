/**
 * For work that may begin anew before it has ended, where only the latest counts. Each beginning gives the question whether
 * it is still that one.
 */
export function createLatest(): () => () => boolean {
  let latest = {}
  return () => {
    const run = (latest = {})
    return () => latest === run
  }
}
