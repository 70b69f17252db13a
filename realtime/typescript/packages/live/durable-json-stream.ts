import { followStream, type StreamOptions } from './follow-stream.ts'
import { loadSnapshot, saveSnapshot, type SnapshotKeeper } from './json-stream-snapshots.ts'
import { START_OFFSET } from './read-stream.ts'
import { resolveStreamUrl } from './resolve-stream-url.ts'
import { safely } from '#src/lib/listeners.ts'

export { waitForRetry as pause } from './retry.ts'

const MAX_RETRY_MS = 10_000

export type JsonStreamOptions<State> = StreamOptions & {
  readonly url: string
  /** Under this key the state is kept, so that the next time only newer items are read. */
  readonly key?: string
  readonly initialState: State
  /** Gives the same state when an item changes nothing. */
  readonly reduce: (state: State, item: unknown) => State
  readonly onState: (state: State) => void
  /** Hears before items are taken that came as they were published: all that is older has been taken. */
  readonly onNews?: () => void
  readonly onRefused?: (status: number) => void
  readonly signal: AbortSignal
  readonly persist?: boolean
  readonly persistence?: SnapshotKeeper
  readonly idbFactory?: IDBFactory
}

/**
 * Folds a stream's items into one state. Ends when it is aborted, refused or given up, or when the backend closes the
 * stream; it never rejects.
 */
export async function followDurableJsonStream<State>(options: JsonStreamOptions<State>): Promise<void> {
  const { url, key, initialState, reduce, onState, onNews, signal, persist = true, persistence } = options
  const { idbFactory = globalThis.indexedDB } = options
  const snapshotKey = persist ? key : undefined
  let state = initialState

  const become = (next: State) => {
    state = next
    safely(() => onState(next))
  }

  const snapshot = snapshotKey === undefined ? undefined : await loadSnapshot(snapshotKey, persistence, idbFactory)
  if (signal.aborted) return
  // Only states of this very stream are stored under its key.
  if (snapshot) become(snapshot.state as State)

  const refusal = await followStream({
    ...options,
    url: () => resolveStreamUrl('', url),
    offset: snapshot?.offset ?? START_OFFSET,
    maxRetryMs: MAX_RETRY_MS,
    onBatch({ items, offset, isNews }, from) {
      if (isNews) safely(() => onNews?.())
      for (const item of items) {
        if (signal.aborted) return
        safely(() => {
          const next = reduce(state, item)
          if (next !== state) become(next)
        })
      }
      // The offset stands behind the whole batch: a snapshot between two items would lose the rest.
      if (snapshotKey === undefined || offset === from) return
      void saveSnapshot({ key: snapshotKey, offset, state }, persistence, idbFactory)
    },
    onReset: () => become(initialState),
  })
  if (refusal) safely(() => options.onRefused?.(refusal.status))
}
