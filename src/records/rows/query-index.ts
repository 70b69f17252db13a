import type { Row } from '#core/records-spec.ts'
import type { LiveQuery } from './row-query.ts'
import { conditionsOf, type Where } from './where.ts'

type Entry = { readonly query: LiveQuery; readonly matches: (row: Row) => boolean }

/** Finds the queries that a changed row concerns without asking all of them. */
export function createQueryIndex(rows: ReadonlyMap<string, Row>, keyField: string) {
  /** Each query stands under one field of its condition, once for every value that it accepts there. */
  const fields = new Map<string, Map<unknown, Set<Entry>>>()
  const changed = new Set<LiveQuery>()

  return {
    /** Fills a new query and keeps its rows current from now on. A query without conditions holds nothing. */
    add(where: Where, query: LiveQuery) {
      const conditions = Array.from(conditionsOf(where), ([field, values]) => [field, new Set(values)] as const)
      const narrow = conditions.find(([field]) => field === keyField) ?? conditions[0]
      if (!narrow) return
      const [field, values] = narrow
      const matches = (row: Row) => conditions.every(([name, accepted]) => accepted.has(row[name]))

      const keys = field === keyField ? Array.from(values, String) : rows.keys()
      for (const key of keys) {
        const row = rows.get(key)
        if (row && matches(row)) query.enter(key, row)
      }
      const byValue = getOrAdd(fields, field, () => new Map<unknown, Set<Entry>>())
      for (const value of values) getOrAdd(byValue, value, () => new Set<Entry>()).add({ query, matches })
    },

    move(key: string, before: Row | undefined, after: Row | undefined) {
      for (const [field, byValue] of fields) {
        const holders = before && byValue.get(before[field])
        if (holders) {
          for (const { query, matches } of holders) {
            if (!(after && matches(after)) && query.leave(key)) changed.add(query)
          }
        }
        const takers = after && byValue.get(after[field])
        if (takers) {
          for (const { query, matches } of takers) {
            if (!matches(after)) continue
            query.enter(key, after)
            changed.add(query)
          }
        }
      }
    },

    /** Tells the listeners of all queries that changed since the last time. */
    tell() {
      const queries = [...changed]
      changed.clear()
      for (const query of queries) query.tell()
    },
  }
}

function getOrAdd<Key, Value>(map: Map<Key, Value>, key: Key, make: () => Value): Value {
  const known = map.get(key)
  if (known !== undefined) return known
  const made = make()
  map.set(key, made)
  return made
}
