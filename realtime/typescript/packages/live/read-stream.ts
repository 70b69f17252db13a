import { decorrelatedJitter, waitForRetry } from './retry.ts'

/** The offset that reads a stream from its beginning. */
export const START_OFFSET = '-1'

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
  const { url, signal, headers = {}, fetch: ask = fetch } = request
  let { offset } = request
  let live = false
  let cursor: string | null = null
  let delay = 0

  while (!signal.aborted) {
    const address = new URL(url)
    address.searchParams.set('offset', offset)
    if (live) address.searchParams.set('live', 'long-poll')
    if (cursor) address.searchParams.set('cursor', cursor)
    const sent = Object.entries(headers).map(([name, value]) => [name, typeof value === 'function' ? value() : value])

    let answer: Response | undefined
    let body = ''
    try {
      answer = await ask(address.href, { headers: Object.fromEntries(sent), signal })
      body = await answer.text()
    } catch {
      answer = undefined // the connection was lost
    }
    if (signal.aborted) return
    if (!answer || answer.status === 429 || answer.status >= 500) {
      const asked = Number(answer?.headers.get('retry-after')) * 1000 || 0
      delay = decorrelatedJitter(delay, 100)
      await waitForRetry(Math.max(delay, asked), signal)
      continue
    }
    if (!answer.ok) throw new StreamError(answer.status)

    const next = answer.headers.get('stream-next-offset')
    if (!next) throw new Error(`${url} answered without stream-next-offset. Does CORS expose it?`)
    const value: unknown = body.trim() ? JSON.parse(body) : []
    live = answer.headers.has('stream-up-to-date')
    cursor = answer.headers.get('stream-cursor')
    delay = 0
    offset = next
    yield { items: Array.isArray(value) ? value : [value], offset }
    if (answer.headers.get('stream-closed') === 'true') return
  }
}
