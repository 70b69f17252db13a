import type { Row } from '#core/records-spec.ts'
import type { Stop } from '#live/live-transport.ts'
import type { Where } from './where.ts'

export type QueryState<R extends Row = Row> = {
  readonly status: 'loading' | 'ready' | 'error'
  readonly data: readonly R[]
  readonly error?: Error
}

/** The rows that meet a condition, in the form that `useSyncExternalStore` takes. */
export interface Query<R extends Row = Row> {
  subscribe(listener: () => void): Stop
  /** The same object until something changed. */
  getSnapshot(): QueryState<R>
}

/** Brings in the rows of a condition, and keeps them current until it is unloaded. */
export interface RowSource {
  load(where: Where): Promise<void>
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
  const listeners = new Set<() => void>()
  let status: QueryState['status'] = 'loading'
  let error: Error | undefined
  let data: readonly Row[] | undefined
  let snapshot: QueryState | undefined
  let loaded = false
  let loads = 0

  const tell = () => {
    for (const listener of listeners) listener()
  }

  const settle = (next: QueryState['status'], reason?: Error) => {
    status = next
    error = reason
    snapshot = undefined
    tell()
  }

  const load = () => {
    const number = ++loads
    const end = (next: QueryState['status'], reason?: Error) => {
      // An answer to an earlier load says nothing about this one.
      if (number === loads) settle(next, reason)
    }
    source.load(where).then(
      () => end('ready'),
      (reason: unknown) => end('error', reason instanceof Error ? reason : new Error(String(reason))),
    )
  }

  /** Runs in a microtask: React may subscribe, unsubscribe and subscribe again within one turn. */
  const follow = () => {
    const wanted = listeners.size > 0
    if (wanted === loaded) return
    loaded = wanted
    if (wanted) {
      if (error) settle('loading')
      load()
    } else {
      loads++
      source.unload(where)
    }
  }

  return {
    tell,
    getSnapshot: () => (snapshot ??= { status, data: (data ??= [...rows.values()]), ...(error && { error }) }),
    subscribe(listener) {
      listeners.add(listener)
      queueMicrotask(follow)
      return () => {
        listeners.delete(listener)
        queueMicrotask(follow)
      }
    },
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
      if (loaded) load()
    },
  }
}
