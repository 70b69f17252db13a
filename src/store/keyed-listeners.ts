import { createListeners, type Listeners, type Stop } from '#src/lib/listeners.ts'

export type KeyedListeners<Notice> = {
  readonly add: (key: string, listener: (notice: Notice) => void) => Stop
  readonly tell: (key: string, notice: Notice) => void
  readonly keys: () => string[]
}

/** Listeners by what they follow. */
export function createKeyedListeners<Notice>(): KeyedListeners<Notice> {
  const byKey = new Map<string, Listeners<[Notice]>>()
  return {
    add(key, listener) {
      const listeners = byKey.get(key) ?? createListeners<[Notice]>()
      byKey.set(key, listeners)
      const stop = listeners.add(listener)
      return () => {
        stop()
        if (listeners.count() === 0 && byKey.get(key) === listeners) byKey.delete(key)
      }
    },
    tell: (key, notice) => byKey.get(key)?.tell(notice),
    keys: () => [...byKey.keys()],
  }
}
