import type { KeyValueStorage } from '#src/store/live-records-store.ts'

export function memoryStorage(): KeyValueStorage {
  const values = new Map<string, string>()
  return {
    get: async key => values.get(key) ?? null,
    set: async (key, value) => void values.set(key, value),
    delete: async key => void values.delete(key),
    keys: async () => [...values.keys()],
    clear: async () => values.clear(),
  }
}

/** The part of a storage whose keys begin with the prefix; seen from here they don't carry it. */
export function prefixedStorage(storage: KeyValueStorage, prefix: string): KeyValueStorage {
  const keys = async () => {
    const all = await storage.keys()
    return all.filter(key => key.startsWith(prefix)).map(key => key.slice(prefix.length))
  }
  const clear = async () => {
    await Promise.all((await keys()).map(key => storage.delete(prefix + key)))
  }
  return {
    get: key => storage.get(prefix + key),
    set: (key, value) => storage.set(prefix + key, value),
    delete: key => storage.delete(prefix + key),
    keys,
    clear,
  }
}
