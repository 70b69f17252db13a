import { isRecord } from '#core/json-schema.ts'
import type { RecordBinding, Row } from '#core/records-spec.ts'
import type { Read } from './read-matching.ts'

type Given = { readonly asked: number; readonly keys: Set<string> }

/** Where the keys outlast a restart. */
export type KeptKeys = {
  readonly load: (readId: string) => Promise<readonly string[]>
  readonly save: (readId: string, keys: readonly string[]) => void
}

/** Remembers which rows each read has given. What it gives no longer is gone, unless another read holds it. */
export function createGivenRows({ key, reads }: Pick<RecordBinding, 'key' | 'reads'>, kept: KeptKeys) {
  const given = new Map<string, Given>()

  const keep = (readId: string, entry: Given) => {
    given.set(readId, entry)
    kept.save(readId, [...entry.keys])
  }
  const keyOf = (row: Row) => String(row[key])
  /** The read's input by the row fields that it filters on. */
  const conditionsOf = ({ command, input }: Read) =>
    Object.entries(reads[command] ?? {}).flatMap(([name, field]) =>
      input[name] === undefined ? [] : [[field, input[name]] as const],
    )

  return {
    /** Brings back what the read gave before this page was opened. */
    async load({ id }: Read) {
      if (given.has(id)) return
      const keys = await kept.load(id)
      if (!given.has(id)) given.set(id, { asked: 0, keys: new Set(keys) })
    },

    /** Notes rows that came another way, as an event or a command's answer, with the reads that would give them now. */
    came(rows: readonly Row[], active: Iterable<Read>) {
      for (const read of active) {
        const { asked = 0, keys = new Set<string>() } = given.get(read.id) ?? {}
        const conditions = conditionsOf(read)
        const fits = (row: Row) => conditions.every(([field, value]) => row[field] === value)
        const more = rows.filter(fits).map(keyOf)
        if (more.some(one => !keys.has(one))) keep(read.id, { asked, keys: new Set([...keys, ...more]) })
      }
    },

    /** Notes an answer, or that there is no such row, and gives the keys that no read holds any more. */
    answered(read: Read, rows: readonly Row[] | undefined, asked: number, active: Iterable<Read>): string[] {
      const last = given.get(read.id)
      // An answer that was overtaken by a later one can't tell which rows are gone.
      if (last && asked < last.asked) return []
      const keys = new Set(rows?.map(keyOf))
      keep(read.id, { asked, keys })
      const named = rows ? undefined : conditionsOf(read).find(([field]) => field === key)
      const before = [...(last?.keys ?? []), ...(named ? [String(named[1])] : [])]
      const held = [keys, ...Array.from(active, ({ id }) => given.get(id)?.keys)]
      return before.filter(one => !held.some(those => those?.has(one)))
    },

    clear: () => given.clear(),
  }
}
