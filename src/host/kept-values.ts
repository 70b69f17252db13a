import type { z } from '#core/zod.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { readStored, removeStored, store, storedUnder } from '#src/lib/stored-text.ts'
import { parseStored } from '#src/outbox/stored-writes.ts'
import { subscribePreferences } from './preferences/preferences.ts'
import { copyToHost, getNewerCopies } from './remembered.ts'

/**
 * Values that outlast the page and the application. Each is stored alone, as soon as it changes, so that no window writes
 * over what another one keeps. The browser may take a minute to bring that to the disk, so the main process has a copy.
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
  const stop = subscribePreferences(() => {
    stop() // the saved ones are known
    const copies = getNewerCopies(prefix)
    if (!copies) return
    for (const key of storedUnder(prefix)) removeStored(prefix + key)
    values.clear()
    for (const [key, text] of copies) {
      store(prefix + key, text)
      take(key, text)
    }
    changes.tell()
  })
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
      const text = value === undefined || !isLasting ? '' : JSON.stringify(value)
      if (text) store(prefix + key, text)
      else removeStored(prefix + key)
      copyToHost(prefix + key, text)
      changes.tell()
    },
    subscribe: changes.add,
  }
}
