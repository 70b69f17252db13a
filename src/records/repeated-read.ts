import { decorrelatedJitter, INITIAL_RETRY_MS } from '#live/retry.ts'
import { waitForConnection } from '#live/try-again.ts'

/** Somebody looks at what is missing. */
const MAX_WAIT_MS = 10_000

/** Repeats a read that got no answer: less and less often, and at once when the connection may be back. */
export function repeatedRead(read: () => void) {
  let delay = INITIAL_RETRY_MS
  let waiting: AbortController | undefined

  return {
    async tryLater() {
      if (waiting) return
      waiting = new AbortController()
      const { signal } = waiting
      delay = decorrelatedJitter(delay, INITIAL_RETRY_MS, MAX_WAIT_MS)
      await waitForConnection(delay, signal)
      if (signal.aborted) return
      waiting = undefined
      read()
    },
    /** It was answered, or nobody asks any more. */
    done() {
      waiting?.abort()
      waiting = undefined
      delay = INITIAL_RETRY_MS
    },
  }
}
