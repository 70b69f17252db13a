import type { Consequence } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { validateNow } from '#core/schema.ts'
import { askInTime } from '#src/backend/ask-in-time.ts'
import { backendAddress } from '#src/backend/backend-address.ts'
import { onceAgreed } from '#src/lib/asked-first.ts'
import { parseJson } from '#src/lib/parse-json.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'

/** What each command of a session sets off, since they have no contract to say so. */
const COMMANDS = {
  start: null,
  send: 'Sends this message as you',
  events: null,
  stop: 'Stops this work',
  restart: 'Starts the coordinator again, whose work uses credits',
} satisfies Record<string, Consequence>

/** A long conversation comes slowly over a bad line. */
const MAX_EVENTS_MS = 120_000

/**
 * Asks a session's endpoint. These calls are plain ones, without a contract: a message is recognised by its own id, and the
 * others can be repeated.
 */
export function sessionCall(command: keyof typeof COMMANDS, body: object, signal?: AbortSignal): Promise<Response> {
  const ask = async (ended: AbortSignal) => {
    const answer = await fetchInSession(backendAddress(`/orpc/session/${command}`), {
      method: 'POST',
      credentials: 'include',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
      signal: ended,
    })
    // A proxy's: the session has heard nothing.
    const isPage = answer.ok && answer.headers.get('content-type')?.startsWith('text/html')
    if (isPage) throw new TypeError('Failed to fetch: a web page came instead')
    return answer
  }
  const maxMs = command === 'events' ? MAX_EVENTS_MS : undefined
  return onceAgreed(COMMANDS[command], () => askInTime(ask, { signal, isNamed: true, maxMs }))
}

const Refusal = z.object({
  message: z.string().optional(),
  error: z.object({ message: z.string().optional() }).optional(),
})

/** Why an answer isn't a success, in the backend's words if it has any. */
export async function refusalOf(answer: Response, fallback: string): Promise<Error> {
  const body = validateNow(Refusal, parseJson(await answer.text()))
  return new Error((body.ok && (body.value.message ?? body.value.error?.message)) || fallback)
}
