import type { Access } from './guarded-access.ts'
import type { ClearHistory } from './clear-history.ts'
import { BUILD } from './build.ts'
import { answerOf } from './database.ts'
import type { LiveRecordsStore, StoredRecordRow } from './live-records-store.ts'
import type { Share } from './window-messages.ts'
import type { WindowMemory } from './window-memory.ts'

type StoredRecords = Pick<
  LiveRecordsStore,
  'loadCollection' | 'saveRecords' | 'deleteRecords' | 'deleteWhere' | 'clearCollection'
>

/** The rows of record collections. Callers know their own changes; only other windows are told of them. */
export function storedRecords(
  access: Access,
  history: ClearHistory,
  { records }: WindowMemory,
  share: Share,
): StoredRecords {
  const loadCollection = async (collection: string): Promise<StoredRecordRow[]> => {
    const rows = await access.read('records', store => store.index('by_collection').getAll(collection))
    return rows ?? []
  }

  const deleteRecords = async (collection: string, keys: readonly string[]) => {
    if (keys.length === 0) return
    const start = history.begin()
    const outcome = await access.writeFrom(start, 'records', store => {
      for (const key of keys) store.delete(rowId(collection, key))
    })
    if (outcome === 'written') share(start, { kind: 'collection', collection, change: { type: 'delete', keys } })
  }

  return {
    loadCollection,
    deleteRecords,

    async saveRecords(collection, rows) {
      if (rows.length === 0) return
      const start = history.begin()
      const clearedBefore = history.lastClearAt()
      const stored = rows.map(row => ({ ...row, id: rowId(collection, row.key), collection, build: BUILD }))
      const outcome = await access.writeFrom(start, 'records', store => {
        for (const row of stored) store.put(row)
      })
      if (outcome !== 'written') return
      const change = { type: 'upsert', rows: stored } as const
      // The write learnt of an older clear, for which the listeners here dropped these rows too.
      if (history.lastClearAt() > clearedBefore) records.tell(collection, change)
      share(start, { kind: 'collection', collection, change })
    },

    async deleteWhere(matches, { onlyHere = false } = {}) {
      const start = history.begin()
      let deleted: StoredRecordRow[] = []
      const outcome = await access.writeFrom(start, 'records', async store => {
        const rows: StoredRecordRow[] = await answerOf(store.getAll())
        deleted = rows.filter(matches)
        for (const { id } of deleted) store.delete(id)
      })
      if (outcome !== 'written') return
      for (const [collection, rows] of Map.groupBy(deleted, row => row.collection)) {
        const change = { type: 'delete', keys: rows.map(row => row.key) } as const
        records.tell(collection, change)
        if (!onlyHere) share(start, { kind: 'collection', collection, change })
      }
    },

    async clearCollection(collection) {
      const rows = await loadCollection(collection)
      await deleteRecords(
        collection,
        rows.map(row => row.key),
      )
    },
  }
}

const rowId = (collection: string, key: string) => `${collection}::${key}`
