import type { Row } from '#core/records-spec.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { createFollowers } from '../followers.ts'
import { asError } from '../record-errors.ts'
import type { Where } from './where.ts'

export type QueryState<R extends Row = Row> = {
  readonly status: 'loading' | 'ready' | 'error'
  readonly data: readonly R[]
  readonly error?: Error
}

/** The rows that meet a condition, in the form that `useSyncExternalStore` takes. */
export interface Query<R extends Row = Row> {
  readonly subscribe: (listener: () => void) => Stop
  /** The same object until something changed. */
  readonly getSnapshot: () => QueryState<R>
}

/** Brings in the rows of a condition, and keeps them current until it is unloaded. */
export interface RowSource {
  /** Reports whenever the rows are all there, or why they aren't, and whether those that are known will do. */
  load(where: Where, report: (reason?: unknown, isCovered?: boolean) => void): void
  unload(where: Where): void
  /** Forgets all that it knows and loads. */
  reset(): void
}

/** A query together with what its rows tell it. */
export interface LiveQuery extends Query {
  enter(key: string, row: Row): void
  /** Tells whether the query held the row. */
  leave(key: string): boolean
  tell(): void
  restart(): void
}

export function createQuery(where: Where, source: RowSource): LiveQuery {
  const rows = new Map<string, Row>()
  let status: QueryState['status'] = 'loading'
  let error: Error | undefined
  let data: readonly Row[] | undefined
  let snapshot: QueryState | undefined
  /** Only the latest load sets the status. */
  let loads = 0

  const settle = (next: QueryState['status'], reason?: Error) => {
    if (next === status && reason === error) return
    status = next
    error = reason
    snapshot = undefined
    followers.tell()
  }

  const load = () => {
    const number = ++loads
    const report = (reason?: unknown, isCovered = false) => {
      if (number !== loads) return
      if (reason === undefined || (isCovered && rows.size > 0)) settle('ready')
      else settle('error', asError(reason))
    }
    try {
      source.load(where, report)
    } catch (reason) {
      report(reason)
    }
  }

  const followers = createFollowers(() => {
    if (error) settle('loading')
    load()
    return () => {
      loads++
      source.unload(where)
    }
  })

  return {
    subscribe: followers.subscribe,
    tell: followers.tell,
    getSnapshot: () => (snapshot ??= { status, data: (data ??= [...rows.values()]), ...(error && { error }) }),
    enter(key, row) {
      rows.set(key, row)
      data = snapshot = undefined
    },
    leave(key) {
      if (!rows.delete(key)) return false
      data = snapshot = undefined
      return true
    },
    restart() {
      loads++
      settle('loading')
      if (followers.isServed()) load()
    },
  }
}
