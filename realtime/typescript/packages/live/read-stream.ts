import { decorrelatedJitter, MAX_RETRY_MS, waitForRetry } from './retry.ts'
import { tryAgain, waitForConnection } from './try-again.ts'

/** The offset that reads a stream from its beginning. */
export const START_OFFSET = '-1'

/** Where something on the way cuts every poll, the stream is asked anew after so long at the most. */
const MAX_CUT_POLL_MS = 5_000
/**
 * The system takes many minutes to notice that a connection is gone. Healthy polls can last over a minute: Chromium
 * lets windows that ask for the same thing wait for each other.
 */
const MAX_SILENCE_MS = 120_000
/** A backend that asks for a longer pause may be back long before. */
const MAX_ASKED_PAUSE_MS = 5 * 60_000
/** Between polls without news, because something on the way may answer them at once. */
const IDLE_PAUSE_MS = 100

/** The offset stands behind the last item. */
export type Batch = { readonly items: readonly unknown[]; readonly offset: string }

export type Fetch = (url: string, request: RequestInit) => Promise<Response>

export type StreamRequest = {
  readonly url: string
  readonly offset: string
  readonly signal: AbortSignal
  /** A function is called anew for every request. */
  readonly headers?: Readonly<Record<string, string | (() => string)>>
  readonly fetch?: Fetch
  /** Hears when the backend can't be reached. The next batch means that it can be again. */
  readonly onUnreachable?: () => void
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
  const { url, signal, headers = {}, fetch: ask = fetch, onUnreachable } = request
  let { offset } = request
  let live = false
  let cursor: string | null = null
  let delay = 0
  let isLost = false

  while (!signal.aborted) {
    const address = new URL(url)
    address.searchParams.set('offset', offset)
    if (live) address.searchParams.set('live', 'long-poll')
    if (cursor) address.searchParams.set('cursor', cursor)
    const sent = new Headers()
    for (const [name, value] of Object.entries(headers)) sent.set(name, typeof value === 'function' ? value() : value)

    let answer: Response | undefined
    let body = ''
    try {
      answer = await withinTime(signal, limited => ask(address.href, { headers: sent, signal: limited }))
      body = await answer.text()
    } catch {
      answer = undefined // the connection was lost
    }
    if (signal.aborted) return
    if (!answer) {
      delay = decorrelatedJitter(delay, 100, live ? MAX_CUT_POLL_MS : MAX_RETRY_MS)
      if (!live) {
        isLost = true
        onUnreachable?.()
      }
      live = false // a poll would tell of the connection only with the next item
      if (await waitForConnection(delay, signal)) delay = 0
      continue
    }
    if (answer.status === 429 || answer.status >= 500) {
      const asked = Number(answer.headers.get('retry-after')) * 1000 || 0
      delay = decorrelatedJitter(delay, 100)
      await waitForRetry(Math.max(delay, Math.min(asked, MAX_ASKED_PAUSE_MS)), signal)
      continue
    }
    if (!answer.ok) throw new StreamError(answer.status)

    const next = answer.headers.get('stream-next-offset')
    if (!next) throw new Error(`${url} answered without stream-next-offset. Does CORS expose it?`)
    const value: unknown = body.trim() ? JSON.parse(body) : []
    if (live || isLost) delay = 0
    live = answer.headers.has('stream-up-to-date')
    cursor = answer.headers.get('stream-cursor')
    const isIdle = offset === next
    offset = next
    if (isLost) tryAgain()
    isLost = false
    yield { items: Array.isArray(value) ? value : [value], offset }
    if (answer.headers.get('stream-closed') === 'true') return
    if (isIdle) await waitForRetry(IDLE_PAUSE_MS, signal)
  }
}

/** Hands on the signal, which also aborts when nothing comes for too long. */
async function withinTime<T>(signal: AbortSignal, work: (limited: AbortSignal) => Promise<T>): Promise<T> {
  const silence = new AbortController()
  const timer = setTimeout(() => silence.abort(), MAX_SILENCE_MS)
  try {
    return await work(AbortSignal.any([signal, silence.signal]))
  } finally {
    clearTimeout(timer)
  }
}
