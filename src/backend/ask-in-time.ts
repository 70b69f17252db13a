import { isRecord } from '#core/json-schema.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { doubtConnections } from '#live/try-again.ts'
import { asNoAnswer } from './failure-message.ts'

/** The system takes many minutes to notice that a connection is gone. */
const MAX_ANSWER_MS = 30_000

type Limits = {
  readonly signal?: AbortSignal
  /** For work that may take longer. */
  readonly maxMs?: number
  /** The backend recognises the request when it comes again. */
  readonly isNamed?: boolean
}

/**
 * Ends a request that nobody answers. One that loses its answer is sent once more, so that the backend says what became
 * of it before anybody is told of a failure.
 */
export async function askInTime<Answer>(
  ask: (signal: AbortSignal) => Promise<Answer>,
  { signal, maxMs = MAX_ANSWER_MS, isNamed = false }: Limits,
): Promise<Answer> {
  const askedAt = Date.now()
  const late = AbortSignal.timeout(maxMs)
  const ended = signal ? AbortSignal.any([signal, late]) : late
  try {
    return await ask(ended).catch((error: unknown) => {
      if (!isNamed || ended.aborted || !(error instanceof TypeError)) throw error
      return ask(ended)
    })
  } catch (error) {
    if (late.aborted) doubtConnections(askedAt)
    throw asNoAnswer(error)
  }
}

export const inTimeClient = (client: ModuleClient): ModuleClient => ({
  call(name, input, options) {
    const isNamed = isRecord(input) && input.requestId !== undefined
    return askInTime(signal => client.call(name, input, { signal }), { ...options, isNamed })
  },
})
