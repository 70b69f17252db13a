import { useSyncExternalStore } from 'react'
import type { Row } from '#core/records-spec.ts'
import type { Query, QueryState } from './rows/row-query.ts'
import type { Rows } from './rows/rows.ts'
import type { Where } from './rows/where.ts'

/** Follows the rows that meet a condition. Without a condition it loads nothing and stays "loading". */
export function useRows<R extends Row>(rows: Rows<R>, where: Where<R> | undefined): QueryState<R> {
  const { subscribe, getSnapshot } = where ? rows.query(where) : noQuery
  return useSyncExternalStore(subscribe, getSnapshot, getSnapshot)
}

const noRows: QueryState<never> = { status: 'loading', data: [] }
const noQuery: Query<never> = { subscribe: () => () => {}, getSnapshot: () => noRows }
