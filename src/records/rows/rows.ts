import type { OptimisticRows, Row } from '#core/records-spec.ts'
import { stableJson } from '#core/stable-json.ts'
import { sameJson } from '../same-json.ts'
import { addStep, applyChange, type RowChange } from './open-changes.ts'
import { createQueryIndex } from './query-index.ts'
import { createQuery, type LiveQuery, type Query, type RowSource } from './row-query.ts'
import type { Where } from './where.ts'

export type RowWrite = { readonly key: string; readonly row?: Row }

/**
 * The rows of one record: what the backend says, with the open changes on top. `insert`, `update`, `delete` and
 * `apply` work only inside `change()`.
 */
export interface Rows<R extends Row = Row> extends OptimisticRows {
  readonly id: string
  get(key: string): R | undefined
  /** Lays a stored change over its row, which may come later. */
  apply(change: RowChange): void
  /** Takes whole rows of the backend; without `row` the key goes. */
  write(batch: readonly RowWrite[]): void
  /** The same object for the same condition. */
  query(where: Where<R>): Query<R>
  /** A screen's "try again": forgets the backend's rows and loads every followed query anew. */
  restart(): void
}

export function createRows(id: string, keyField: string, connect: (rows: Rows) => RowSource): Rows {
  const shown = new Map<string, Row>()
  /** The backend's rows that lie under open changes. */
  const covered = new Map<string, { row: Row | undefined; changes: readonly RowChange[] }>()
  const queries = new Map<string, LiveQuery>()
  const index = createQueryIndex(shown, keyField)

  const show = (key: string, row: Row | undefined) => {
    const before = shown.get(key)
    if (row === before) return
    if (row) shown.set(key, row)
    else shown.delete(key)
    index.move(key, before, row)
  }

  const apply = (change: RowChange) => {
    const { key } = change
    const cover = covered.get(key) ?? { row: shown.get(key), changes: [] }
    covered.set(key, cover)
    const lay = (changes: readonly RowChange[]) => {
      cover.changes = changes
      show(key, changes.reduce(applyChange, cover.row))
    }
    lay([...cover.changes, change])
    const drop = () => {
      if (!cover.changes.includes(change)) return
      lay(cover.changes.filter(other => other !== change))
      if (cover.changes.length === 0) covered.delete(key)
    }
    addStep({ collection: id, change, drop, tell: () => index.tell() })
  }

  const rows: Rows = {
    id,
    apply,
    get: key => shown.get(key),
    has: key => shown.has(key),
    insert(row) {
      const key = String(row[keyField])
      if (!shown.has(key)) apply({ type: 'insert', key, set: row })
    },
    update(key, edit) {
      const row = shown.get(key)
      if (!row) return
      const draft = structuredClone(row)
      edit(draft)
      const fields = Object.keys({ ...row, ...draft }).filter(field => !sameJson(row[field], draft[field]))
      if (fields.length === 0) return
      const unset = fields.filter(field => draft[field] === undefined)
      const set = Object.fromEntries(fields.filter(field => !unset.includes(field)).map(field => [field, draft[field]]))
      apply({ type: 'update', key, set, unset })
    },
    delete(key) {
      if (shown.has(key)) apply({ type: 'delete', key })
    },
    write(batch) {
      for (const { key, row } of batch) {
        const cover = covered.get(key)
        if (cover) cover.row = row
        show(key, cover ? cover.changes.reduce(applyChange, row) : row)
      }
      index.tell()
    },
    query(where) {
      const name = stableJson(where)
      const known = queries.get(name)
      if (known) return known
      const query = createQuery(where, source)
      queries.set(name, query)
      index.add(where, query)
      return query
    },
    restart() {
      source.reset()
      rows.write([...shown.keys(), ...covered.keys()].map(key => ({ key })))
      for (const query of queries.values()) query.restart()
    },
  }
  const source = connect(rows)
  return rows
}
