import type { Stop } from '#src/lib/listeners.ts'

const CHANGED = 'quorvex:emoji-storage'

/** A value in local storage that every window shares. Without storage it holds for this window. */
type StoredChoice<Value> = {
  readonly get: () => Value
  readonly set: (value: Value) => void
  readonly subscribe: (listener: () => void) => Stop
}

export function storedChoice<Value>(key: string, parse: (stored: unknown) => Value): StoredChoice<Value> {
  let text: string | null = null
  let value = parse(undefined)
  return {
    get() {
      try {
        const now = localStorage.getItem(key)
        if (now === text) return value
        text = now
        value = parse(undefined) // what isn't JSON counts as nothing
        value = parse(JSON.parse(now ?? 'null'))
      } catch {
        // No storage, or no JSON in it: what was set or read last counts.
      }
      return value
    },
    set(next) {
      try {
        localStorage.setItem(key, JSON.stringify(next))
      } catch {
        value = next
      }
      dispatchEvent(new Event(CHANGED))
    },
    subscribe(listener) {
      addEventListener(CHANGED, listener)
      addEventListener('storage', listener)
      return () => {
        removeEventListener(CHANGED, listener)
        removeEventListener('storage', listener)
      }
    },
  }
}
