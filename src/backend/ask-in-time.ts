import { isRecord } from '#core/json-schema.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { doubtConnections } from '#live/try-again.ts'
import { asNoAnswer, isNetworkFailure } from './failure-message.ts'

/** The system takes many minutes to notice that a connection is gone. */
const MAX_ANSWER_MS = 30_000
/** What remains of it for asking what became of a request. */
const LAST_LOOK_MS = 5000

type Limits = {
  readonly signal?: AbortSignal
  /** For work that may take longer. */
  readonly maxMs?: number
  /** The backend recognises the request when it comes again. */
  readonly isNamed?: boolean
}

/**
 * Ends a request that nobody answers. One that the backend recognises is asked once more before anybody is told of a
 * failure, so that the backend says what became of it.
 */
export async function askInTime<Answer>(
  ask: (signal: AbortSignal) => Promise<Answer>,
  { signal, maxMs = MAX_ANSWER_MS, isNamed = false }: Limits = {},
): Promise<Answer> {
  const askedAt = Date.now()
  const askUntil = async (time: number) => {
    const late = AbortSignal.timeout(Math.max(0, time - Date.now()))
    try {
      return await ask(signal ? AbortSignal.any([signal, late]) : late)
    } catch (error) {
      if (late.aborted) doubtConnections(askedAt)
      throw asNoAnswer(error)
    }
  }
  const end = askedAt + maxMs
  if (!isNamed) return askUntil(end)
  return askUntil(end - LAST_LOOK_MS).catch((error: unknown) => {
    if (signal?.aborted || !isNetworkFailure(error)) throw error
    return askUntil(end)
  })
}

export const inTimeClient = (client: ModuleClient): ModuleClient => ({
  call(name, input, options) {
    const isNamed = isRecord(input) && input.requestId !== undefined
    return askInTime(signal => client.call(name, input, { signal }), { ...options, isNamed })
  },
})
