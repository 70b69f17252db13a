import type { Contract } from '#core/contract.ts'
import { isRecord, type JsonSchema } from '#core/json-schema.ts'
import type { RecordBinding } from '#core/records-spec.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { logFailure } from '../record-errors.ts'
import type { RecordsOptions } from '../records-options.ts'
import { createRows, type Rows } from '../rows/rows.ts'
import type { Where } from '../rows/where.ts'
import { syncCollection, type CollectionSync } from './collection-sync.ts'
import { type ReadPlan, readPlans, readsForQuery } from './read-matching.ts'
import { rowReader } from './read-rows.ts'

/** The rows of a record, and what commands do to them. */
export type Collection = {
  readonly rows: Rows
  /** Takes the rows that an answer holds; `checked` is the schema that it has passed. */
  readonly apply: (answer: unknown, checked: JsonSchema | null | undefined) => void
  /** Removes the row that an answer names. */
  readonly drop: (answer: unknown) => void
  /** Ends when the last query is gone. */
  readonly dispose: Stop
}

export function createCollection(
  contract: Contract,
  record: string,
  binding: RecordBinding,
  options: RecordsOptions,
): Collection {
  const id = `${contract.name}.${record}`
  const readRows = rowReader(contract, record)
  /** Made for the first query: most records are never asked for. */
  let plans: readonly ReadPlan[] | undefined
  const followed = new Map<Where, Stop>()
  let sync: CollectionSync | undefined
  let disposed = false

  const end = () => {
    sync?.stop()
    sync = undefined
    followed.clear()
  }

  const rows = createRows(id, binding.key, rows => ({
    load(where, report) {
      const reads = readsForQuery(id, (plans ??= readPlans(contract, binding.reads)), where)
      sync ??= syncCollection(rows, contract, binding, readRows, options)
      followed.set(where, sync.follow(reads, report))
    },
    unload(where) {
      followed.get(where)?.()
      followed.delete(where)
      if (disposed && sync?.isIdle()) end()
    },
    reset: end,
  }))

  return {
    rows,
    apply(answer, checked) {
      sync?.upsert(readRows(answer, checked))
    },
    drop(answer) {
      if (!isRecord(answer)) return
      const keys = [String(answer[binding.key])]
      if (sync) sync.remove(keys)
      // No screen shows the rows now, but the next one would load the stored row.
      else options.persistence?.deleteRecords(id, keys).catch(logFailure(id))
    },
    dispose() {
      disposed = true
      if (sync?.isIdle()) end()
    },
  }
}
