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
  /** Failed items whose next try is pending. */
  readonly retried: readonly OutboxItem[]
  readonly pending: readonly { readonly item: OutboxItem; readonly createdAt: number }[]
}

/** The items of all scopes, in the order of their making. */
export async function readItems(storage: KeyValueStorage): Promise<StoredItems> {
  const read = async (wanted: (key: string) => boolean) => {
    const keys = await storage.keys()
    return Promise.all(keys.filter(wanted).map(key => storage.get(key)))
  }
  const writes = await read(key => key.startsWith('ch:') && key.includes(':tx:'))
  // Not before: an item that fails meanwhile is stored as failed, and only then its write goes.
  const records = await read(key => key.startsWith(FAILED))

  const pending = writes
    .flatMap(text => parseWrite(text) ?? [])
    .sort(byAge)
    .flatMap(write => {
      const item = itemOf(write)
      return item ? [{ item, createdAt: Date.parse(write.createdAt) }] : []
    })
  const failed = records
    .flatMap(text => parseStored(itemRecord, text) ?? [])
    .sort((a, b) => a.at - b.at || (a.order ?? 0) - (b.order ?? 0))

  // A page that closed in between left both: of an item that had just failed, or of its next try, which has a new time.
  const sent = new Map(pending.map(({ item }) => [item.key, item.at]))
  const isRetried = ({ key, at }: OutboxItem) => sent.has(key) && sent.get(key) !== at
  const over = failed.filter(item => !isRetried(item))
  const overKeys = new Set(over.map(({ key }) => key))
  return {
    failed: over,
    retried: failed.filter(isRetried),
    pending: pending.filter(({ item }) => !overKeys.has(item.key)),
  }
}
