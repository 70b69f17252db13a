import type { Access } from './guarded-access.ts'
import type { KeyValueStorage } from './live-records-store.ts'
import type { WindowMemory } from './window-memory.ts'

/** Entries of one namespace: in the database for all windows, or in this window's memory where there is none. */
export function offlineStorage(access: Access, { offlineEntries }: WindowMemory, namespace: string): KeyValueStorage {
  const prefix = `${namespace}::`
  // ";" follows ":", so this spans exactly the ids that begin with the prefix.
  const ownIds = () => IDBKeyRange.bound(prefix, `${namespace}:;`, false, true)
  const ownEntries = () => [...offlineEntries.keys()].filter(id => id.startsWith(prefix))

  return {
    async get(key) {
      const id = prefix + key
      if (!(await access.isShared())) return offlineEntries.get(id) ?? null
      const row = await access.read('outbox', store => store.get(id))
      return row?.value ?? null
    },
    async set(key, value) {
      const id = prefix + key
      const outcome = await access.write('outbox', store => void store.put({ id, namespace, key, value }))
      if (outcome === 'no-database') offlineEntries.set(id, value)
    },
    async delete(key) {
      const id = prefix + key
      const outcome = await access.write('outbox', store => void store.delete(id))
      if (outcome === 'no-database') offlineEntries.delete(id)
    },
    async keys() {
      const ids = (await access.isShared())
        ? await access.read('outbox', store => store.getAllKeys(ownIds()) as IDBRequest<string[]>)
        : ownEntries()
      return (ids ?? []).map(id => id.slice(prefix.length))
    },
    async clear() {
      const outcome = await access.write('outbox', store => void store.delete(ownIds()))
      if (outcome === 'no-database') for (const id of ownEntries()) offlineEntries.delete(id)
    },
  }
}

export async function offlineNamespaces(access: Access): Promise<string[]> {
  const ids = await access.read('outbox', store => store.getAllKeys() as IDBRequest<string[]>)
  return [...new Set(ids?.map(id => id.slice(0, id.indexOf('::'))))]
}
