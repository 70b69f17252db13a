import { z } from '#core/zod.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'

export type SfuServer = {
  /** The address of the voice server, without a trailing slash. */
  readonly prefix: string
  /** The room's id, which goes along with every request. */
  readonly room: string
  readonly headers?: Readonly<Record<string, string>>
}

/** The voice server refuses a request, or sends it elsewhere. */
export class SfuRefusal extends Error {
  override readonly name = 'SfuRefusal'
  /** Nothing else will be answered either. */
  readonly isFinal: boolean

  constructor(message: string, isFinal = false) {
    super(message)
    this.isFinal = isFinal
  }
}

type Method = 'POST' | 'PUT'

/** Sends one request to the voice server and reads its answer. */
export async function askSfu({ prefix, room, headers }: SfuServer, method: Method, path: string, body?: object) {
  const answer = await fetchInSession(`${prefix}/${path}?room=${encodeURIComponent(room)}`, {
    method,
    credentials: 'include',
    redirect: 'manual',
    headers: { ...(body && { 'content-type': 'application/json' }), ...headers },
    ...(body && { body: JSON.stringify(body) }),
  })
  if (answer.type === 'opaqueredirect') throw new SfuRefusal('The voice server sent the page elsewhere', true)
  if (isPassing(answer.status)) throw new Error(`${path}: ${answer.status}`)
  if (!answer.ok) throw new SfuRefusal(`${path}: ${answer.status}`)
  const read = Answer.parse(await answer.json())
  if (read.errorCode) throw new SfuRefusal(read.errorDescription ?? read.errorCode)
  return read
}

/** A server that is ill, or that has forgotten the session, takes a new one later. */
const isPassing = (status: number) => status >= 500 || status === 404

const Answer = z.object({
  sessionId: z.string().optional(),
  sessionDescription: z.object({ type: z.enum(['offer', 'answer']), sdp: z.string() }).optional(),
  tracks: z.array(z.object({ mid: z.string().nullish() })).optional(),
  errorCode: z.string().optional(),
  errorDescription: z.string().optional(),
})
