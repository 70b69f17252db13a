import { z } from '#core/zod.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { sfuHttpError, VoiceJoinError } from './voice-join-error.ts'
import { NO_SESSION } from './voice-leave.ts'

type Fetch = typeof fetch

/** One for each meeting, from its join until it has left. */
type Registration = {
  /** The address of the voice server, without a trailing slash. */
  readonly prefix: string
  readonly room: string
  readonly fetcher?: Fetch
  readonly isLeft: () => boolean
  readonly onSessionError: (error: VoiceJoinError) => void
}

const registrations = new Set<Registration>()
let installed: { readonly before: Fetch; readonly wrapper: Fetch } | undefined

/** Watches the page's requests to the voice server, and tells the meeting when it is refused. */
export function installSfuFetchGuard(registration: Registration): Stop {
  if (!installed || globalThis.fetch !== installed.wrapper) {
    const before = globalThis.fetch
    const wrapper: Fetch = (input, init) => guarded(input, init, before)
    installed = { before, wrapper }
    globalThis.fetch = wrapper
  }
  registrations.add(registration)
  return () => {
    registrations.delete(registration)
    if (registrations.size > 0 || !installed || globalThis.fetch !== installed.wrapper) return
    globalThis.fetch = installed.before
    installed = undefined
  }
}

export const isSfuSessionId = (id: unknown): id is string =>
  typeof id === 'string' && id !== '' && id === id.trim() && !NO_SESSION.has(id) && !/[/?#]/.test(id)

async function guarded(input: Parameters<Fetch>[0], init: RequestInit | undefined, before: Fetch): Promise<Response> {
  const match = matchOf(typeof input === 'string' ? input : 'href' in input ? input.href : input.url)
  if (!match) return before(input, init)
  const { path, registration } = match
  const send = () => (registration.fetcher ?? before)(input, init)
  try {
    if (path === 'sessions/new') return await openSession(send)
    if (path.startsWith('sessions/')) return await askSession(path, send)
  } catch (error) {
    if (error instanceof VoiceJoinError && !registration.isLeft()) registration.onSessionError(error)
    throw error
  }
  return send()
}

async function openSession(send: () => Promise<Response>): Promise<Response> {
  const answer = await send()
  if (answer.type === 'opaqueredirect') return answer // whoever asked refuses it
  const body = await bodyOf(answer)
  const { status } = answer
  if (!answer.ok) throw sfuHttpError(status, serverMessage(body), `Couldn't start voice session (${status}).`)
  if (isSfuSessionId(Session.safeParse(body).data?.sessionId)) return answer
  throw new VoiceJoinError(serverMessage(body) ?? "Voice server didn't return a session ID.")
}

async function askSession(path: string, send: () => Promise<Response>): Promise<Response> {
  if (!isSfuSessionId(path.split('/')[1])) throw new VoiceJoinError('Missing voice session ID.')
  const answer = await send()
  const { status } = answer
  if (status === 401 || status === 403) throw sfuHttpError(status, serverMessage(await bodyOf(answer)), '')
  return answer
}

/** The newest meeting is asked first: the one before may still be leaving. */
function matchOf(address: string) {
  for (const registration of [...registrations].toReversed()) {
    const url = parsed(address)
    const prefix = parsed(registration.prefix)
    const path = prefix && `${prefix.pathname.replace(/\/$/, '')}/`
    if (!url || !prefix || !path || url.origin !== prefix.origin || !url.pathname.startsWith(path)) continue
    const rest = url.pathname.slice(path.length)
    const room = url.searchParams.get('room')
    if (rest === 'generate-ice-servers' || room === null || room === registration.room) {
      return { registration, path: rest }
    }
  }
  return undefined
}

/** Stands in for the origin of a page that has none. */
const NO_ORIGIN = 'https://page.invalid'

function parsed(address: string): URL | undefined {
  const origin = globalThis.location?.origin
  const base = origin && origin !== 'null' ? origin : NO_ORIGIN
  return URL.canParse(address, base) ? new URL(address, base) : undefined
}

/** What the voice server says in an answer that others still have to read. */
export const messageOf = async (answer: Response): Promise<string | undefined> => serverMessage(await bodyOf(answer))

const bodyOf = (answer: Response): Promise<unknown> =>
  answer
    .clone()
    .json()
    .catch(() => null)

const Session = z.object({ sessionId: z.unknown() })
const Refusal = z.object({
  errorDescription: z.string().optional(),
  error: z.object({ message: z.string().optional() }).optional(),
  message: z.string().optional(),
})

function serverMessage(body: unknown): string | undefined {
  const { errorDescription, error, message } = Refusal.safeParse(body).data ?? {}
  return (errorDescription ?? error?.message ?? message)?.trim() || undefined
}
