import { doubtConnections } from '#live/try-again.ts'
import { orAborted } from '#src/lib/or-aborted.ts'
import type { Failure } from './item-list.ts'
import type { OutboxItem } from './outbox-item.ts'
import { MAX_RATE_LIMIT_WAITS, rateLimitWait } from './rate-limit-wait.ts'

export type SendRequest = Pick<OutboxItem, 'scope' | 'key' | 'sendKey' | 'payload' | 'at' | 'userId'> & {
  /** Ends a try that counts as lost, so that the next one needn't wait for it. */
  readonly signal: AbortSignal
}
export type SendRules = {
  /** Sends one item; `key` and `sendKey` are both its send key. Answers what the backend gave, or nothing. */
  readonly send: (request: SendRequest) => Promise<unknown>
  readonly explain: (error: unknown) => Failure
  /** Whether a failure is worth trying again without end. By default: when the platform reports offline. */
  readonly isTransient?: (error: unknown) => boolean
}
type Surroundings = {
  readonly isOnline: () => boolean
  /** Waits; tells whether the item is still wanted then. */
  readonly pause: (ms: number) => Promise<boolean>
  readonly signal: AbortSignal
}
export type Sent = { readonly posted: unknown } | { readonly failure: Failure }

const SERVER_RETRY_MS = 500
/** A try that nobody answers for so long is lost, and the next one carries the same key. */
const MAX_ANSWER_MS = 30_000

/** Sends an item, with the pauses that the backend asks for. Throws what is worth trying again later. */
export async function sendItem(item: OutboxItem, rules: SendRules, surroundings: Surroundings): Promise<Sent> {
  const { isOnline, pause, signal } = surroundings
  const { scope, sendKey, at, userId } = item
  const isTransient = rules.isTransient ?? (() => !isOnline())
  let waits = 0
  let serverRetry = !rules.isTransient
  const unanswered = new Error('The backend gave no answer')

  const send = async () => {
    const late = new AbortController()
    const timer = setTimeout(() => late.abort(unanswered), MAX_ANSWER_MS)
    const ended = AbortSignal.any([signal, late.signal])
    const payload = structuredClone(item.payload)
    const sending = rules.send({ scope, key: sendKey, sendKey, payload, at, userId, signal: ended })
    return orAborted(sending, ended).finally(() => clearTimeout(timer))
  }

  while (true) {
    try {
      return { posted: await send() }
    } catch (error) {
      if (signal.aborted) throw error
      if (error === unanswered) {
        doubtConnections()
        throw error
      }
      let wait = waits < MAX_RATE_LIMIT_WAITS ? rateLimitWait(error) : undefined
      if (wait !== undefined) {
        waits++
      } else {
        const failure = rules.explain(error)
        if (failure.lost || isTransient(error)) throw error
        if (!serverRetry || !isServerError(error)) return { failure }
        serverRetry = false
        wait = SERVER_RETRY_MS
      }
      if (!(await pause(wait))) throw error
    }
  }
}

const isServerError = (error: unknown) =>
  error instanceof Error && 'status' in error && typeof error.status === 'number' && error.status >= 500
