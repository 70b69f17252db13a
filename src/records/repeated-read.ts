import { isRefusal } from '#frontend/live/rpc-error.ts'
import { findConnection, waitForConnection } from '#live/try-again.ts'
import { isShapeError } from './check-shape.ts'

const KEEP_TRYING_FIRST_MS = 1_000
const KEEP_TRYING_MAX_MS = 15_000

/** Repeats a failed read until it is answered: less and less often, and at once when the connection may be back. */
export function repeatedRead(read: () => void) {
  let tries = 0
  let askedAt = Date.now()
  let waiting: AbortController | undefined

  const waitAndRead = async ({ signal }: AbortController) => {
    const pause = Math.min(KEEP_TRYING_FIRST_MS * 2 ** tries, KEEP_TRYING_MAX_MS)
    const isBack = await waitForConnection(pause, askedAt, signal)
    if (signal.aborted) return
    tries = isBack ? 1 : tries + 1
    waiting = undefined
    askedAt = Date.now()
    read()
  }
  const stopWaiting = () => {
    waiting?.abort()
    waiting = undefined
  }
  const stop = () => {
    stopWaiting()
    tries = 0
  }
  const answered = () => {
    if (tries > 0) findConnection()
    stop()
  }

  return {
    /** It is being read for another reason, so there is nothing to wait for. */
    asked() {
      stopWaiting()
      askedAt = Date.now()
    },
    /** Tells whether the read is repeated: where the backend would say the same again, it isn't. */
    tryLater(error?: unknown): boolean {
      if (isRefusal(error) || isShapeError(error)) {
        answered()
        return false
      }
      if (!waiting) void waitAndRead((waiting = new AbortController()))
      return true
    },
    answered,
    stop,
  }
}
