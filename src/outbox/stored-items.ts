import type { KeyValueStorage } from '#src/store/live-records-store.ts'
import { prefixedStorage } from './key-value-storage.ts'
import { itemOf, itemRecord, type OutboxItem } from './outbox-item.ts'
import { byAge, parseStored, parseWrite } from './stored-writes.ts'

const FAILED = 'failed:'

/** Where the writes of a scope are kept. */
export const scopeStorage = (storage: KeyValueStorage, scope: string): KeyValueStorage =>
  prefixedStorage(storage, `ch:${encodeURIComponent(scope)}:`)

export async function saveFailed(storage: KeyValueStorage, item: OutboxItem): Promise<void> {
  await storage.set(FAILED + item.key, JSON.stringify(itemRecord.parse(item)))
}

export async function deleteFailed(storage: KeyValueStorage, key: string): Promise<void> {
  await storage.delete(FAILED + key)
}

export type StoredItems = {
  readonly failed: readonly OutboxItem[]
  readonly pending: readonly { readonly item: OutboxItem; readonly createdAt: number }[]
}

/** The items of all scopes, in the order of their making. */
export async function readItems(storage: KeyValueStorage): Promise<StoredItems> {
  const keys = await storage.keys()
  const read = (wanted: (key: string) => boolean) => Promise.all(keys.filter(wanted).map(key => storage.get(key)))
  const [writes, records] = await Promise.all([
    read(key => key.startsWith('ch:') && key.includes(':tx:')),
    read(key => key.startsWith(FAILED)),
  ])

  const pending = writes
    .flatMap(text => parseWrite(text) ?? [])
    .sort(byAge)
    .flatMap(write => {
      const item = itemOf(write)
      return item ? [{ item, createdAt: Date.parse(write.createdAt) }] : []
    })
  // A page that closed in the middle of a second try left both.
  const retried = new Set(pending.map(({ item }) => item.key))
  const failed = records
    .flatMap(text => parseStored(itemRecord, text) ?? [])
    .filter(({ key }) => !retried.has(key))
    .sort((a, b) => a.at - b.at || (a.order ?? 0) - (b.order ?? 0))
  return { failed, pending }
}
