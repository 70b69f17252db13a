import type { RecordBinding, Row } from '#core/records-spec.ts'
import type { RecordRow } from '#src/store/live-records-store.ts'
import { sameJson } from '../same-json.ts'

/** Decides which rows are news. Remembers the newest version of each row, also after its removal. */
export function createKnownRows({ key, version }: Pick<RecordBinding, 'key' | 'version'>) {
  const known = new Map<string, RecordRow>()
  /** The number of the removal by key. */
  const removed = new Map<string, number>()
  let removals = 0

  const isPresent = (rowKey: string) => known.has(rowKey) && !removed.has(rowKey)

  const isNews = (row: RecordRow, asked: number | undefined) => {
    const last = known.get(row.key)
    const order = last ? compareVersions(row.version, last.version) : 1
    const removal = removed.get(row.key)
    if (removal === undefined) return order > 0 || (order === 0 && !sameJson(last?.row, row.row))
    // An answer that was asked for after the removal proves that the row is there again; an earlier one proves nothing.
    return asked === undefined ? order > 0 : order >= 0 && asked >= removal
  }

  return {
    /** What a read notes when it asks, and hands in with its answer. */
    removals: () => removals,

    /** Takes the rows that are news, and gives them back. */
    accept(rows: readonly Row[], asked?: number): RecordRow[] {
      const news: RecordRow[] = []
      for (const row of rows) {
        const next = { key: String(row[key]), version: row[version], row }
        if (!isNews(next, asked)) continue
        removed.delete(next.key)
        known.set(next.key, next)
        news.push(next)
      }
      return news
    },

    /** Notes the removal, also of rows never seen, and gives back the keys that were present. */
    remove(keys: readonly string[]): string[] {
      const present = keys.filter(isPresent)
      removals++
      for (const rowKey of keys) removed.set(rowKey, removals)
      return present
    },

    /** Forgets everything, and gives back the keys that were present. */
    clear(): string[] {
      const present = [...known.keys()].filter(isPresent)
      known.clear()
      removed.clear()
      return present
    },
  }
}

/** More than 0 when the first is newer. Numbers compare as numbers, anything else as text. */
function compareVersions(a: unknown, b: unknown): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b
  const [left, right] = [String(a), String(b)]
  if (left === right) return 0
  return left > right ? 1 : -1
}
