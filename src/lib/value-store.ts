import { createListeners, type Stop } from './listeners.ts'

/** One value that others follow. It is replaced, never changed. */
export type ValueStore<Value> = {
  readonly get: () => Value
  readonly set: (value: Value) => void
  readonly subscribe: (listener: () => void) => Stop
}

export function valueStore<Value>(initial: Value): ValueStore<Value> {
  const changes = createListeners()
  let current = initial
  return {
    get: () => current,
    set(value) {
      if (Object.is(value, current)) return
      current = value
      changes.tell()
    },
    subscribe: changes.add,
  }
}
