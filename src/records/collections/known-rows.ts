import type { RecordBinding, Row } from '#core/records-spec.ts'
import type { RecordRow } from '#src/store/live-records-store.ts'
import { sameJson } from '../same-json.ts'

type Known = {
  /** The newest version seen, if any. */
  readonly last?: RecordRow
  readonly isPresent: boolean
  /** The moment of its last change or removal. */
  readonly since: number
}

/** Decides which rows are news, and which are gone. Remembers each row also after its removal. */
export function createKnownRows({ key, version }: Pick<RecordBinding, 'key' | 'version'>) {
  const rows = new Map<string, Known>()
  let moment = 0

  const isPresent = (rowKey: string) => rows.get(rowKey)?.isPresent === true

  const isNews = (next: RecordRow, asked: number | undefined) => {
    const known = rows.get(next.key)
    const order = known?.last ? compareVersions(next.version, known.last.version) : 1
    if (known?.isPresent) return order > 0 || (order === 0 && !sameJson(known.last?.row, next.row))
    // An answer that was asked for after the removal proves that the row is there again; an earlier one proves nothing.
    return asked === undefined ? order > 0 : order >= 0 && asked >= (known?.since ?? 0)
  }

  return {
    /** The moment of a question, which its answer hands in. */
    ask: () => ++moment,

    /** Takes the rows that are news, and gives them back. */
    accept(list: readonly Row[], asked?: number): RecordRow[] {
      const since = ++moment
      const news: RecordRow[] = []
      for (const row of list) {
        const last = { key: String(row[key]), version: row[version], row }
        if (!isNews(last, asked)) continue
        rows.set(last.key, { last, isPresent: true, since })
        news.push(last)
      }
      return news
    },

    /** Notes the removal, also of rows never seen, and gives back the keys that were present. */
    remove(keys: readonly string[]): string[] {
      const present = keys.filter(isPresent)
      const since = ++moment
      for (const rowKey of keys) rows.set(rowKey, { last: rows.get(rowKey)?.last, isPresent: false, since })
      return present
    },

    /** Takes away what an answer lacks, and gives back the keys. Any other answer may still bring them back. */
    removeMissing(keys: readonly string[], asked: number): string[] {
      const gone: string[] = []
      for (const rowKey of keys) {
        const row = rows.get(rowKey)
        // A row that came after the question can't be in the answer.
        if (!row?.isPresent || row.since > asked) continue
        rows.set(rowKey, { ...row, isPresent: false, since: 0 })
        gone.push(rowKey)
      }
      return gone
    },

    /** Forgets everything, and gives back the keys that were present. */
    clear(): string[] {
      const present = [...rows.keys()].filter(isPresent)
      rows.clear()
      return present
    },
  }
}

/** More than 0 when the first is newer. Numbers compare as numbers, anything else as text. */
export function compareVersions(a: unknown, b: unknown): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b
  const [left, right] = [String(a), String(b)]
  if (left === right) return 0
  return left > right ? 1 : -1
}
