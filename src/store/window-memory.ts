import { createListeners } from '#src/lib/listeners.ts'
import { createKeyedListeners } from './keyed-listeners.ts'
import type { RecordChange, ViewChange } from './live-records-store.ts'
import { createViewCache } from './view-cache.ts'

export type WindowMemory = ReturnType<typeof createWindowMemory>

/** What one window holds of the store: who listens, which views it has seen, and entries that no database keeps. */
export function createWindowMemory() {
  const records = createKeyedListeners<RecordChange>()
  const views = createKeyedListeners<ViewChange>()
  const clears = createListeners<[clearedAt?: number]>()
  const cachedViews = createViewCache()
  /** Entries of offline storage by row id, where the platform has no database. */
  const offlineEntries = new Map<string, string>()

  /** Drops what was there before a clear at that time, or everything, and tells all who show it. */
  const forget = (clearedAt?: number) => {
    cachedViews.forget(clearedAt)
    offlineEntries.clear()
    for (const collection of records.keys()) records.tell(collection, { type: 'clear' })
    for (const id of views.keys()) if (!cachedViews.get(id)) views.tell(id, { type: 'clear' })
    clears.tell(clearedAt)
  }

  return { records, views, clears, cachedViews, offlineEntries, forget }
}
