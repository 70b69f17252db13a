import type { RecordBinding, Row } from '#core/records-spec.ts'
import type { Schema } from '#core/schema.ts'
import type { Stop } from '#src/lib/listeners.ts'
import type { LiveRecordsStore, RecordChange } from '#src/store/live-records-store.ts'
import { isReadable } from '../check-shape.ts'
import { logFailure } from '../record-errors.ts'
import type { Rows } from '../rows/rows.ts'
import { createKnownRows } from './known-rows.ts'

export type MergedRows = {
  /** The rows of the last run are there, or can't be had. */
  readonly ready: Promise<void>
  /** The moment of a question, which its answer hands in. */
  readonly ask: () => number
  readonly upsert: (list: readonly Row[], asked?: number) => void
  readonly remove: (keys: readonly string[]) => void
  /** Takes away what an answer lacks. */
  readonly removeMissing: (keys: readonly string[], asked: number) => void
  readonly stop: Stop
}

/** Merges what the backend says into the rows by version, and keeps them in step with the local store. */
export function mergeRows(
  rows: Rows,
  binding: RecordBinding,
  schema: Schema | undefined,
  store: LiveRecordsStore | undefined,
): MergedRows {
  const { id } = rows
  const known = createKnownRows(binding)
  const log = logFailure(id)
  let stopped = false

  const take = (list: readonly Row[], asked?: number) => {
    const news = stopped ? [] : known.accept(list, asked)
    if (news.length > 0) rows.write(news)
    return news
  }
  const hide = (keys: readonly string[]) => rows.write(keys.map(key => ({ key })))
  const hear = (change: RecordChange) => {
    if (change.type === 'upsert') take(change.rows.map(({ row }) => row))
    else hide(change.type === 'delete' ? known.remove(change.keys) : known.clear())
  }

  const stopHearing = store?.subscribe(id, hear)
  const load = async () => {
    const stored = (await store?.loadCollection(id)) ?? []
    const list = stored.filter(({ row, build }) => isReadable(schema, row, build)).map(({ row }) => row)
    take(list, 0) // whatever was removed meanwhile stays removed
  }

  return {
    ready: load().catch(log),
    ask: known.ask,
    upsert(list, asked) {
      const news = take(list, asked)
      if (news.length > 0) store?.saveRecords(id, news).catch(log)
    },
    remove(keys) {
      if (stopped || keys.length === 0) return
      hide(known.remove(keys))
      // Also those that aren't here: the store's rows may still be on their way.
      store?.deleteRecords(id, keys).catch(log)
    },
    removeMissing(keys, asked) {
      const gone = stopped ? [] : known.removeMissing(keys, asked)
      if (gone.length === 0) return
      hide(gone)
      store?.deleteRecords(id, gone).catch(log)
    },
    stop() {
      stopped = true
      stopHearing?.()
    },
  }
}
