import type { Fetch } from '#live/read-stream.ts'
import { joinBackendPath } from './backend-address.ts'
import { asNoAnswer } from './failure-message.ts'

const UPLOADS = '/api/uploads/'

/** Asks the backend on the session's behalf. Uploads that a JSON answer names get their full address. */
export const sessionFetch =
  (fetch: Fetch, baseUrl: () => string): Fetch =>
  async (path, init) => {
    const base = baseUrl()
    const answer = await fetch(joinBackendPath(base, path), init).catch((error: unknown) => {
      throw asNoAnswer(error)
    })
    if (!base || !answer.headers.get('content-type')?.includes('json')) return answer

    const headers = new Headers(answer.headers)
    headers.delete('content-length')
    headers.delete('content-encoding')
    const { status, statusText } = answer
    // Some statuses allow no body, not even an empty one.
    const body = withFullAddresses(await answer.text(), base)
    return new Response(body || null, { status, statusText, headers })
  }

function withFullAddresses(json: string, base: string): string {
  if (!json.includes(`"${UPLOADS}`)) return json
  try {
    return JSON.stringify(JSON.parse(json, (_, value) => (isUpload(value) ? base + value : value)))
  } catch {
    return json // whoever reads it will say so
  }
}

const isUpload = (value: unknown) => typeof value === 'string' && value.startsWith(UPLOADS)
