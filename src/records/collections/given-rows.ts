import type { RecordBinding, Row } from '#core/records-spec.ts'
import { z } from '#core/zod.ts'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import { logFailure } from '../record-errors.ts'
import type { Read } from './read-matching.ts'

type Given = { readonly asked: number; readonly keys: ReadonlySet<string> }
type Store = Pick<LiveRecordsStore, 'getMeta' | 'setMeta'>

const storedKeys = z.array(z.string())

/**
 * Remembers which rows each read has given, also over restarts. What it gives no longer is gone, unless another read
 * holds it.
 */
export function createGivenRows(id: string, { key, reads }: Pick<RecordBinding, 'key' | 'reads'>, store?: Store) {
  const log = logFailure(id)
  const given = new Map<string, Given>()

  const keyOf = (row: Row) => String(row[key])
  const metaKey = (read: Read) => `given:${id}:${read.id}`
  /** The row fields that the read filters on, with their values. */
  const conditionsOf = ({ command, input }: Read) =>
    Object.entries(reads[command] ?? {})
      .filter(([name]) => input[name] !== undefined)
      .map(([name, field]) => ({ field, value: input[name] }))
  /** The only row that the read can give, if it names one. */
  const namedKeys = (read: Read) =>
    conditionsOf(read)
      .filter(({ field }) => field === key)
      .map(({ value }) => String(value))

  const keep = (read: Read, entry: Given) => {
    given.set(read.id, entry)
    // A read that names its row says itself when that is gone.
    if (namedKeys(read).length === 0) store?.setMeta(metaKey(read), [...entry.keys]).catch(log)
  }

  return {
    /** Brings back what the read gave before this page was opened. */
    async load(read: Read) {
      if (given.has(read.id)) return
      const row = await store?.getMeta(metaKey(read)).catch(log)
      const keys = new Set(storedKeys.safeParse(row?.value).data)
      if (!given.has(read.id)) given.set(read.id, { asked: 0, keys })
    },

    /** Notes rows that came as events or answers of commands, with the reads that would give them now. */
    came(rows: readonly Row[], active: Iterable<Read>) {
      for (const read of active) {
        const known = given.get(read.id)
        if (!known) continue // its first answer tells
        const conditions = conditionsOf(read)
        const fits = (row: Row) => conditions.every(({ field, value }) => row[field] === value)
        const added = rows.filter(row => !known.keys.has(keyOf(row)) && fits(row)).map(keyOf)
        if (added.length > 0) keep(read, { ...known, keys: new Set([...known.keys, ...added]) })
      }
    },

    /** Notes an answer, or that there is no such row, and gives the keys that no read holds any more. */
    answered(read: Read, rows: readonly Row[] | undefined, asked: number, active: Iterable<Read>): string[] {
      const last = given.get(read.id)
      // An answer that was overtaken by a later one can't tell which rows are gone.
      if (last && asked < last.asked) return []
      const keys = new Set(rows?.map(keyOf))
      keep(read, { asked, keys })
      const before = [...(last?.keys ?? []), ...(rows ? [] : namedKeys(read))]
      const held = [keys, ...Array.from(active, other => given.get(other.id)?.keys)]
      return before.filter(one => !held.some(those => those?.has(one)))
    },

    clear: () => given.clear(),
  }
}
