import { useEffect, useEffectEvent } from 'react'
import type { Stop } from '#src/lib/listeners.ts'

export const KEEP_TRYING_FIRST_MS = 1000
export const KEEP_TRYING_MAX_MS = 15_000

/** Whether the page's live stream is down, and news of it. */
export type StreamState = { readonly isDown: () => boolean; readonly subscribe: (listener: () => void) => Stop }

/** Makes the hook that repeats a failed read: less and less often, and at once when the connection may be back. */
export const keepTryingHook = (stream: StreamState) =>
  function useKeepTrying(failing: boolean, retry: () => void): void {
    const latestRetry = useEffectEvent(retry)
    useEffect(() => (failing ? keepTrying(() => latestRetry(), stream) : undefined), [failing])
  }

function keepTrying(retry: () => void, stream: StreamState): Stop {
  let tries = 0
  let timer = setTimeout(tryAgain, KEEP_TRYING_FIRST_MS)

  function tryAgain() {
    tries++
    timer = setTimeout(tryAgain, Math.min(KEEP_TRYING_FIRST_MS * 2 ** tries, KEEP_TRYING_MAX_MS))
    retry()
  }
  function startOver() {
    clearTimeout(timer)
    tries = 0
    tryAgain()
  }

  const stopFollowing = stream.subscribe(() => {
    if (!stream.isDown()) startOver()
  })
  window.addEventListener('online', startOver)
  window.addEventListener('focus', startOver)
  return () => {
    clearTimeout(timer)
    stopFollowing()
    window.removeEventListener('online', startOver)
    window.removeEventListener('focus', startOver)
  }
}
