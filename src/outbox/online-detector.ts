import { onTryAgain } from '#live/try-again.ts'
import { createListeners, type Stop } from '#src/lib/listeners.ts'

/** Speaks when the platform or a live stream is online again, or when the page becomes visible. */
export interface OnlineDetector {
  subscribe(listener: () => void): Stop
  notifyOnline(): void
  isOnline(): boolean
  dispose(): void
}

export function createOnlineDetector(): OnlineDetector {
  const listeners = createListeners()
  const ended = new AbortController()

  const notifyOnline = () => {
    if (isOnline() && !ended.signal.aborted) listeners.tell()
  }
  const shown = () => {
    if (document.visibilityState === 'visible') notifyOnline()
  }
  document.addEventListener('visibilitychange', shown, { signal: ended.signal })
  ended.signal.addEventListener('abort', onTryAgain(notifyOnline))

  return {
    subscribe: listeners.add,
    notifyOnline,
    isOnline,
    dispose: () => ended.abort(),
  }
}

/** Lets many executors follow one detector without ending it for the others. */
export function sharedOnlineDetector(detector: OnlineDetector): OnlineDetector {
  return {
    subscribe: listener => detector.subscribe(listener),
    notifyOnline: () => detector.notifyOnline(),
    isOnline: () => detector.isOnline(),
    dispose: () => {},
  }
}

// Only a clear "offline" counts: some platforms don't tell.
const isOnline = () => navigator.onLine !== false
