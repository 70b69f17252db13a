import type { Stop } from '#live/live-transport.ts'

export type Listeners<Notice> = {
  readonly add: (key: string, listener: (notice: Notice) => void) => Stop
  readonly tell: (key: string, notice: Notice) => void
  readonly keys: () => string[]
}

/** Listeners by what they follow. One that throws holds up neither the others nor a write under way. */
export function createListeners<Notice>(): Listeners<Notice> {
  const listeners = new Map<string, Set<(notice: Notice) => void>>()
  return {
    add(key, listener) {
      const followers = listeners.get(key) ?? new Set()
      listeners.set(key, followers.add(listener))
      return () => {
        followers.delete(listener)
        if (followers.size === 0 && listeners.get(key) === followers) listeners.delete(key)
      }
    },
    tell(key, notice) {
      for (const listener of new Set(listeners.get(key))) {
        try {
          listener(notice)
        } catch (error) {
          reportError(error)
        }
      }
    },
    keys: () => [...listeners.keys()],
  }
}
