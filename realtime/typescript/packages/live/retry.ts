/** The longest that a lost stream waits before it tries again. */
export const MAX_RETRY_MS = 30_000
export const INITIAL_RETRY_MS = 1_000

/** The next delay: random, growing, and never in step with other clients that lost the same server. */
export function decorrelatedJitter(previous: number, base = INITIAL_RETRY_MS, max = MAX_RETRY_MS): number {
  const ceiling = Math.max(base, previous * 3)
  return Math.min(max, Math.round(base + Math.random() * (ceiling - base)))
}

/** Ends after the delay, or at once when the signal aborts. */
export function waitForRetry(ms: number, signal: AbortSignal): Promise<void> {
  return new Promise(resolve => {
    if (signal.aborted) return resolve()
    const end = () => {
      clearTimeout(timer)
      signal.removeEventListener('abort', end)
      resolve()
    }
    const timer = setTimeout(end, ms)
    signal.addEventListener('abort', end)
  })
}
