import type { Access } from './guarded-access.ts'
import { CLEAR_EPOCH_KEY, SCHEMA_EPOCH_KEY } from './database.ts'
import type { LiveRecordsStore } from './live-records-store.ts'

type StoredValues = Pick<
  LiveRecordsStore,
  'getMeta' | 'setMeta' | 'deleteMeta' | 'getOffset' | 'setOffset' | 'setOffsets' | 'deleteOffset'
>

/** Single values and the positions in live streams. Other windows read them from the database when they need them. */
export function storedValues(access: Access): StoredValues {
  return {
    async getMeta(key) {
      return isOwnKey(key) ? undefined : access.read('meta', store => store.get(key))
    },
    async setMeta(key, value) {
      if (isOwnKey(key)) return
      await access.write('meta', store => void store.put({ key, value, updatedAt: Date.now() }))
    },
    async deleteMeta(key) {
      if (isOwnKey(key)) return
      await access.write('meta', store => void store.delete(key))
    },

    async getOffset(scope) {
      const row = await access.read('offsets', store => store.get(scope))
      return row?.offset
    },
    async setOffset(scope, offset) {
      await access.write('offsets', store => void store.put({ scope, offset }))
    },
    async setOffsets(offsets) {
      const reached = Object.entries(offsets).filter(([, offset]) => offset !== '')
      if (reached.length === 0) return
      await access.write('offsets', store => {
        for (const [scope, offset] of reached) store.put({ scope, offset })
      })
    },
    async deleteOffset(scope) {
      await access.write('offsets', store => void store.delete(scope))
    },
  }
}

const isOwnKey = (key: string) => key === CLEAR_EPOCH_KEY || key === SCHEMA_EPOCH_KEY
