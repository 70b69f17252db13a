import { createListeners, type Stop } from '#src/lib/listeners.ts'

export type Followers = {
  readonly subscribe: (listener: () => void) => Stop
  readonly tell: () => void
  /** Whether anybody is served right now. */
  readonly isServed: () => boolean
}

/**
 * Listeners of a source that runs while there are any. It starts and stops at the end of a turn, since React may
 * subscribe, unsubscribe and subscribe again within one.
 */
export function createFollowers(start: () => Stop): Followers {
  const listeners = createListeners()
  let stop: Stop | undefined

  const settle = () => {
    if (listeners.count() > 0) {
      stop ??= start()
    } else {
      stop?.()
      stop = undefined
    }
  }

  return {
    subscribe(listener) {
      const stopListening = listeners.add(listener)
      queueMicrotask(settle)
      return () => {
        stopListening()
        queueMicrotask(settle)
      }
    },
    tell: listeners.tell,
    isServed: () => stop !== undefined,
  }
}
