import { readReceived } from '#src/lib/received-json.ts'
import { fromBackend } from '#src/lib/session-answer.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { decorrelatedJitter, waitForRetry } from './retry.ts'
import { findConnection, loseConnection, onDoubt, waitForConnection } from './try-again.ts'

/** The offset that reads a stream from its beginning. */
export const START_OFFSET = '-1'

/** Where something on the way cuts every poll, the stream is asked anew after so long at the most. */
const MAX_CUT_POLL_MS = 5_000
/**
 * The system takes many minutes to notice that a connection is gone. Healthy polls can last over a minute: Chromium
 * lets windows that ask for the same thing wait for each other.
 */
const MAX_POLL_SILENCE_MS = 120_000
/** What isn't a poll is answered at once. */
const MAX_SILENCE_MS = 30_000
/** A backend that asks for a longer pause may be back long before. */
const MAX_ASKED_PAUSE_MS = 5 * 60_000
/** Between polls without news, because something on the way may answer them at once. */
const IDLE_PAUSE_MS = 100

export type Batch = {
  readonly items: readonly unknown[]
  /** Stands behind the last item. */
  readonly offset: string
  /** The items came as they were published, not from before. */
  readonly isNews: boolean
}

export type Fetch = (url: string, request: RequestInit) => Promise<Response>

export type StreamRequest = {
  readonly url: string
  readonly offset: string
  readonly signal: AbortSignal
  /** A function is called anew for every request. */
  readonly headers?: Readonly<Record<string, string | (() => string)>>
  readonly fetch?: Fetch
  /** Hears when the backend gives no answer, or none that helps. The next batch means that it is back. */
  readonly onAway?: () => void
}

/** The backend refused the stream. */
export class StreamError extends Error {
  readonly status: number
  constructor(status: number) {
    super(`The stream answered ${status}`)
    this.status = status
  }
}

/**
 * Follows a durable stream until it is aborted or the backend closes it. Lost connections, 429 and 5xx are tried
 * again without limit; any other refusal throws a StreamError. The first batch, even an empty one, means that the
 * stream is open.
 */
export async function* readStream(request: StreamRequest): AsyncGenerator<Batch, void> {
  const { signal, onAway } = request
  let { offset } = request
  let live = false
  let cursor: string | null = null
  let delay = 0
  let isAway = false

  while (!signal.aborted) {
    const query = { ...(live && { live: 'long-poll' }), ...(cursor && { cursor }) }
    const askedAt = Date.now()
    const answer = await ask({ ...request, offset }, query)
    if (signal.aborted) return
    if (!answer || answer.status === 429 || answer.status >= 500) {
      // Something on the way may end every poll, so only a plain request tells that the backend is away.
      if (live) {
        delay = decorrelatedJitter(delay, 100, MAX_CUT_POLL_MS)
      } else {
        delay = decorrelatedJitter(delay)
        loseConnection()
        if (!isAway) onAway?.()
        isAway = true
      }
      live = false // a poll would tell of the connection only with the next item
      const pause = Math.min(Number(answer?.headers.get('retry-after')) * 1000 || 0, MAX_ASKED_PAUSE_MS)
      // Who only lost a poll takes no turn: nobody would hear from it that the connection is back.
      if (pause > 0 || !isAway) await waitForRetry(Math.max(delay, pause), signal)
      else if (await waitForConnection(delay, askedAt, signal)) delay = 0
      continue
    }
    if (isAway) findConnection() // also a refusal is an answer
    if (!answer.ok) throw new StreamError(answer.status)

    const value = answer.body.trim() ? readReceived(answer.body) : []
    if (value === undefined) throw new Error('A stream’s answer was no JSON')
    if (live || isAway) delay = 0
    const isNews = live
    live = answer.headers.has('stream-up-to-date')
    cursor = answer.headers.get('stream-cursor')
    const isIdle = offset === answer.next
    offset = answer.next
    isAway = false
    yield { items: Array.isArray(value) ? value : [value], offset, isNews }
    if (answer.headers.get('stream-closed') === 'true') return
    if (isIdle) await waitForRetry(IDLE_PAUSE_MS, signal)
  }
}

type Query = Readonly<Record<string, string>>
type Answer = Pick<Response, 'status' | 'ok' | 'headers'> & {
  readonly body: string
  /** The offset behind the body's last item. */
  readonly next: string
}

/** Asks once. Nothing means that no whole answer came, or none of the backend's. */
async function ask(request: StreamRequest, query: Query): Promise<Answer | undefined> {
  const silence = new AbortController()
  const maxSilence = query.live ? MAX_POLL_SILENCE_MS : MAX_SILENCE_MS
  const stopDoubting = query.live ? onDoubt(() => silence.abort()) : undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  const hear = () => {
    clearTimeout(timer)
    timer = setTimeout(() => silence.abort(), maxSilence)
  }
  hear()
  try {
    const signal = AbortSignal.any([request.signal, silence.signal])
    const answer = await fromBackend(await send({ ...request, signal }, query))
    const { status, ok, headers } = answer
    const next = headers.get('stream-next-offset') ?? ''
    if (ok && !next) {
      console.warn('live: an answer without stream-next-offset, from a sign-in page on the way or hidden by CORS')
      void answer.body?.cancel()
      return undefined
    }
    return { status, ok, headers, next, body: await textOf(answer, hear) }
  } catch {
    return undefined
  } finally {
    clearTimeout(timer)
    stopDoubting?.()
  }
}

/** The whole body; `hear` is called for each part of it, since a long one may take its time. */
async function textOf({ body }: Response, hear: () => void): Promise<string> {
  if (!body) return ''
  const heard = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(part, parts) {
      hear()
      parts.enqueue(part)
    },
  })
  return new Response(body.pipeThrough(heard)).text()
}

function send(request: StreamRequest, query: Query = {}): Promise<Response> {
  const { url, offset, signal, headers = {}, fetch: fetchStream = fetchInSession } = request
  const address = new URL(url)
  for (const [name, value] of Object.entries({ offset, ...query })) address.searchParams.set(name, value)
  const sent = new Headers()
  for (const [name, value] of Object.entries(headers)) sent.set(name, typeof value === 'function' ? value() : value)
  return fetchStream(address.href, { headers: sent, signal })
}
