import type { IncomingHttpHeaders } from 'node:http'

/** A request, whichever door it came through. */
export type Ask = {
  readonly url: URL
  readonly headers: IncomingHttpHeaders
  /** The session's. */
  readonly token: string | undefined
  /** Aborts when the client goes away. */
  readonly signal: AbortSignal
  /** Refuses more bytes than the limit: those of the largest attachment, if nothing else is said. */
  body(limit?: number): Promise<Buffer>
  /** An empty body counts as `{}`. */
  json(): Promise<unknown>
}

export type Answer = {
  readonly status?: number
  readonly headers?: Readonly<Record<string, string>>
  readonly body?: string | Buffer
}

export type Endpoint = (ask: Ask) => Answer | Promise<Answer>

/** Endpoints by method and path, such as `POST /api/claim`. A path that ends in `/*` takes all below it. */
export type Routes = Readonly<Record<string, Endpoint>>

export const json = (value: unknown, options: Omit<Answer, 'body'> = {}): Answer => ({
  ...options,
  headers: { 'content-type': 'application/json', ...options.headers },
  body: JSON.stringify(value),
})

/** An expected "no". It becomes the answer `{ code, message, data }`. */
export class Refusal extends Error {
  readonly status: number
  readonly code: string
  readonly data: unknown

  constructor(status: number, code: string, message: string, data?: unknown) {
    super(message)
    this.status = status
    this.code = code
    this.data = data
  }
}

export const signInFirst = () => new Refusal(401, 'UNAUTHENTICATED', 'Sign in first')
/** For what no contract has a word of its own. */
export const notAllowed = (why = 'Not allowed') => new Refusal(403, 'FORBIDDEN', why)
