import type { z } from '#core/zod.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { readStored, removeStored, store, storedUnder } from '#src/lib/stored-text.ts'
import { parseStored } from '#src/outbox/stored-writes.ts'

/**
 * Values that outlast the page and the application. Each is stored alone, as soon as it changes, so that no window writes
 * over what another one keeps.
 */
export function keptValues<Value>(prefix: string, schema: z.ZodType<Value>) {
  const values = new Map<string, Value>()
  const changes = createListeners()
  const take = (key: string, stored: string | null) => {
    const value = parseStored(schema, stored)
    if (value === undefined) values.delete(key)
    else values.set(key, value)
  }
  for (const key of storedUnder(prefix)) take(key, readStored(prefix + key))
  // Told of what other windows have stored.
  window.addEventListener('storage', ({ key, newValue }) => {
    if (!key?.startsWith(prefix)) return
    take(key.slice(prefix.length), newValue)
    changes.tell()
  })

  return {
    get: (key: string): Value | undefined => values.get(key),
    all: (): readonly Value[] => [...values.values()],
    /** Without a value there is none any more. One that isn't lasting goes with the page. */
    set(key: string, value: Value | undefined, isLasting = true): void {
      if (value === undefined) values.delete(key)
      else values.set(key, value)
      if (value === undefined || !isLasting) removeStored(prefix + key)
      else store(prefix + key, JSON.stringify(value))
      changes.tell()
    },
    subscribe: changes.add,
  }
}
