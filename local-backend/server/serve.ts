import type { IncomingMessage, ServerResponse } from 'node:http'
import { constants, type Http2ServerRequest, type Http2ServerResponse } from 'node:http2'
import { z } from '#core/zod.ts'
import { waitForRetry } from '#live/retry.ts'
import type { Handler } from './doors.ts'
import { json, Refusal, type Answer, type Ask, type Endpoint, type Routes } from './endpoint.ts'
import type { Faults } from './faults.ts'

type Incoming = IncomingMessage | Http2ServerRequest
type Outgoing = ServerResponse | Http2ServerResponse

/** The largest body that anybody sends is an uploaded file. */
const MAX_BODY_BYTES = 25 * 1024 * 1024
/** More than anybody sends. Each wrong one gets a complaint of its own, which is far larger. */
const MAX_ITEMS = 200_000
/** No endpoint's path is longer. */
const MAX_PATH = 100

/** Answers requests by their endpoints, after the faults that a test has set. */
export function serve(routes: Routes, faults: Faults): Handler {
  return (request, answer) => {
    const left = new AbortController()
    answer.once('close', () => left.abort())
    respond().catch((error: unknown) => {
      console.error(error)
      cut(answer)
    })

    async function respond() {
      const ask = read(request, left.signal)
      if (request.method === 'OPTIONS') return send(answer, ask, preflight(ask))
      const fault = faults.take(ask.url.pathname)
      if (fault?.delayMs) await waitForRetry(fault.delayMs, left.signal)
      if (left.signal.aborted) return
      if (fault?.cut === 'before') return cut(answer)
      if (fault?.status) return send(answer, ask, json(fault.body ?? null, fault))
      const endpoint = endpointFor(routes, request.method, ask.url.pathname)
      const result = await run(request.method === 'POST' ? onceArrived(endpoint) : endpoint, ask)
      if (fault?.cut === 'after') return cut(answer)
      send(answer, ask, result)
    }
  }
}

/** People may be signed out while their request arrives, so its endpoint asks afterwards who they are. */
const onceArrived =
  (endpoint: Endpoint): Endpoint =>
  async ask => {
    await ask.body()
    return endpoint(ask)
  }

async function run(endpoint: Endpoint, ask: Ask): Promise<Answer> {
  try {
    return await endpoint(ask)
  } catch (error) {
    if (error instanceof Refusal) return refusal(error)
    if (error instanceof z.ZodError || error instanceof URIError) {
      return refusal(new Refusal(400, 'INVALID_INPUT', 'That request isn’t valid'))
    }
    if (!ask.signal.aborted) console.error(`${ask.url.pathname}:`, error)
    return refusal(new Refusal(500, 'INTERNAL', 'The local backend failed. Its output says how.'))
  }
}

const refusal = ({ status, code, message, data }: Refusal) => json({ code, message, data }, { status })

function endpointFor(routes: Routes, method = 'GET', path: string): Endpoint {
  const exact = routes[`${method} ${path}`]
  if (exact) return exact
  for (let end = path.lastIndexOf('/', MAX_PATH); end >= 0; end = path.lastIndexOf('/', end - 1)) {
    const found = routes[`${method} ${path.slice(0, end)}/*`]
    if (found) return found
    if (end === 0) break
  }
  return () => {
    throw new Refusal(404, 'NOT_FOUND', `Nothing answers ${method} ${path}`)
  }
}

/** What is asked for, and the token of who asks: from the bearer header, else from the cookie of a page at `/web`. */
export function whoAsks({ url, headers }: Pick<Incoming, 'url' | 'headers'>): Pick<Ask, 'url' | 'token'> {
  const { authorization = '', cookie = '' } = headers
  return {
    // Joined by hand: as a relative address, `//` would name another host.
    url: new URL(`http://localhost${url?.startsWith('/') ? url : '/'}`),
    token: (/^Bearer (.+)/i.exec(authorization) ?? /(?:^|; )session=([^;]+)/.exec(cookie))?.[1],
  }
}

function read(request: Incoming, signal: AbortSignal): Ask {
  const { headers } = request
  const readBody = async (limit: number) => {
    const chunks: Buffer[] = []
    let size = 0
    for await (const chunk of request as AsyncIterable<Buffer>) {
      size += chunk.length
      // What is too large is still read to its end: only then does the client look at the answer.
      if (size <= limit) chunks.push(chunk)
    }
    if (size > limit) throw tooLarge()
    return Buffer.concat(chunks)
  }
  let begun: Promise<Buffer> | undefined
  const body = (limit = MAX_BODY_BYTES) => (begun ??= readBody(limit))
  return {
    ...whoAsks(request),
    headers,
    signal,
    body,
    async json() {
      const bytes = await body()
      if (hasTooMany(bytes)) throw tooLarge()
      const text = bytes.toString()
      try {
        return text ? JSON.parse(text) : {}
      } catch {
        throw new Refusal(400, 'INVALID_JSON', 'The request’s body is not JSON')
      }
    },
  }
}

const tooLarge = () => new Refusal(413, 'TOO_LARGE', 'That is too large')

/** Counted before they are read, which alone takes seconds for millions of them. */
function hasTooMany(json: Buffer): boolean {
  let items = 0
  let isText = false
  for (let at = 0; at < json.length; at++) {
    const letter = json[at]
    if (letter === QUOTE) isText = !isText
    else if (letter === BACKSLASH) at++
    else if (!isText && (letter === COMMA || letter === LIST || letter === OBJECT) && ++items > MAX_ITEMS) return true
  }
  return false
}

const [QUOTE, BACKSLASH, COMMA, LIST, OBJECT] = Buffer.from('"\\,[{')

function send(answer: Outgoing, { headers: { origin } }: Ask, { status = 200, headers, body }: Answer) {
  const shared = origin && {
    'access-control-allow-origin': origin,
    'access-control-allow-credentials': 'true',
    'access-control-expose-headers': EXPOSED,
    vary: 'origin',
  }
  // Both doors answer with the same members, only their classes differ.
  const plain = answer as ServerResponse
  plain.writeHead(status, { 'cache-control': 'no-store', ...shared, ...headers }).end(body)
}

const EXPOSED = 'stream-next-offset, stream-cursor, stream-up-to-date, stream-closed, retry-after'

const preflight = ({ headers }: Ask): Answer => ({
  status: 204,
  headers: {
    'access-control-allow-methods': 'GET, POST, PUT, DELETE',
    'access-control-allow-headers': headers['access-control-request-headers'] ?? '',
    'access-control-max-age': '7200',
  },
})

/** Ends the connection so that the client sees a failure, not a short answer. */
function cut(answer: Outgoing) {
  if ('stream' in answer) answer.stream.close(constants.NGHTTP2_INTERNAL_ERROR)
  else answer.socket?.destroy()
}
