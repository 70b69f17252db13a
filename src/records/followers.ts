import type { Stop } from '#live/live-transport.ts'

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
  const listeners = new Set<{ readonly listener: () => void }>()
  let stop: Stop | undefined

  const settle = () => {
    if (listeners.size > 0) {
      stop ??= start()
    } else {
      stop?.()
      stop = undefined
    }
  }

  return {
    subscribe(listener) {
      const entry = { listener }
      listeners.add(entry)
      queueMicrotask(settle)
      return () => {
        listeners.delete(entry)
        queueMicrotask(settle)
      }
    },
    tell() {
      for (const { listener } of listeners) listener()
    },
    isServed: () => stop !== undefined,
  }
}
