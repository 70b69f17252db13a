import { isRecord } from '#core/json-schema.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { doubtConnections, findConnection, isConnectionLost, waitForConnection } from '#live/try-again.ts'
import { inSession, sessionSignal } from '#src/lib/session-scope.ts'
import { asNoAnswer, isNetworkFailure } from './failure-message.ts'

/** The system takes many minutes to notice that a connection is gone. */
const MAX_ANSWER_MS = 30_000
/** What remains of it for asking what became of a request. */
const LAST_LOOK_MS = 5000
const RETRY_MS = 1000

type Limits = {
  readonly signal?: AbortSignal
  /** For work that may take longer. */
  readonly maxMs?: number
  /** The backend recognises the request when it comes again. */
  readonly isNamed?: boolean
}

/**
 * Ends a request that nobody answers. One that the backend recognises is asked again as soon as there is a connection,
 * so that the backend says what became of it before anybody is told of a failure; but never in the name of the next
 * person.
 */
export async function askInTime<Answer>(
  ask: (signal: AbortSignal) => Promise<Answer>,
  { signal: given, maxMs = MAX_ANSWER_MS, isNamed = false }: Limits = {},
): Promise<Answer> {
  const signal = inSession(given)
  const end = Date.now() + maxMs
  const before = (time: number) => AbortSignal.any([signal, AbortSignal.timeout(Math.max(0, time - Date.now()))])
  // Without a connection it can't have been done, and nobody has to wait to hear that.
  const mayBeDone = isNamed && !isConnectionLost()
  for (let tries = 0; ; tries++) {
    const askedAt = Date.now()
    const ended = before(mayBeDone && tries === 0 ? end - LAST_LOOK_MS : end)
    try {
      const answer = await ask(ended)
      if (tries > 0) findConnection()
      return answer
    } catch (error) {
      if (ended.aborted && !signal.aborted) doubtConnections(askedAt)
      const reason = asNoAnswer(error)
      if (!mayBeDone || signal.aborted || !isNetworkFailure(reason) || Date.now() >= end) throw reason
    }
    await waitForConnection(tries * RETRY_MS, askedAt, before(end))
    signal.throwIfAborted()
  }
}

/** Asks nothing more once the session is over in which it was made. The `reader` asks what changes nothing. */
export function inTimeClient(client: ModuleClient, reader = client): ModuleClient {
  const session = sessionSignal()
  return {
    async call(name, input, { renew, ...options } = {}) {
      session.throwIfAborted()
      const isNamed = isRecord(input) && input.requestId !== undefined
      const sender = isNamed ? client : reader
      const ask = async (signal: AbortSignal) => sender.call(name, renew ? await renew() : input, { signal })
      return askInTime(ask, { ...options, isNamed })
    },
  }
}
