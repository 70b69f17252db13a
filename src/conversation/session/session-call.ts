import { z } from '#core/zod.ts'
import { validateNow } from '#core/schema.ts'
import { backendAddress } from '#src/backend/backend-address.ts'
import { parseJson } from '#src/lib/parse-json.ts'

type SessionCommand = 'start' | 'send' | 'events' | 'stop' | 'restart'

/** Asks a session's endpoint. These calls are plain ones, without a contract. */
export const sessionCall = (command: SessionCommand, body: object, signal?: AbortSignal): Promise<Response> =>
  fetch(backendAddress(`/orpc/session/${command}`), {
    method: 'POST',
    credentials: 'include',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
    signal,
  })

const Refusal = z.object({
  message: z.string().optional(),
  error: z.object({ message: z.string().optional() }).optional(),
})

/** Why an answer isn't a success, in the backend's words if it has any. */
export async function refusalOf(answer: Response, fallback: string): Promise<Error> {
  const body = validateNow(Refusal, parseJson(await answer.text()))
  return new Error((body.ok && (body.value.message ?? body.value.error?.message)) || fallback)
}
