import { followDurableJsonStream } from '#live/durable-json-stream.ts'
import type { SnapshotKeeper } from '#live/json-stream-snapshots.ts'
import type { Listeners } from '#src/lib/listeners.ts'
import { whileSignedIn } from '#src/lib/session-answer.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import type { ValueStore } from '#src/lib/value-store.ts'
import { pollSession } from './poll-session.ts'
import type { SessionPort } from './session-port.ts'
import { emptySession, reduceSessionLine, reduceSessionText, type SessionState } from './session-state.ts'

type Following = {
  readonly port: SessionPort
  readonly session: ValueStore<SessionState>
  /** Hears, maybe more than once, that the session holds all from before. What comes from then on is new. */
  readonly onCurrent?: () => void
  readonly signal: AbortSignal
  readonly waker: Listeners
  /** Keeps what a stream came to, so that it shows at once the next time. */
  readonly persistence?: SnapshotKeeper
}

/** Lets a session grow by what its port tells, until it is aborted. */
export function followSession({ port, session, onCurrent, signal, waker, persistence }: Following): Promise<void> {
  if ('stream' in port) {
    return followDurableJsonStream({
      ...port.stream,
      fetch: whileSignedIn(fetchInSession),
      initialState: emptySession,
      reduce: reduceSessionLine,
      onState: session.set,
      onNews: onCurrent,
      signal,
      persist: persistence !== undefined,
      persistence,
    })
  }
  return pollSession({
    follow: port.follow,
    from: session.get().offset,
    onLine: line => session.set(reduceSessionText(session.get(), line)),
    onRead: onCurrent,
    signal,
    waker,
  })
}
