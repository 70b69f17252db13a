import type { ValidationIssue } from '#core/schema.ts'
import { z } from '#core/zod.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { readReceived } from '#src/lib/received-json.ts'
import { RpcError } from './rpc-error.ts'

export interface ModuleClient {
  /** `name` is the module and the command, such as `message.send`. Rejects with `RpcError`, or with what `fetch` threw. */
  call(name: string, input?: unknown, options?: CallOptions): Promise<unknown>
}
export type CallOptions = {
  readonly signal?: AbortSignal
  /** How long the answer may take, when that is more than usual. */
  readonly maxMs?: number
  /** Gives the input anew for each try. */
  readonly renew?: () => Promise<unknown>
}

/** The same client, whose calls end with the signal. */
export const withSignal = (client: ModuleClient, signal: AbortSignal): ModuleClient => ({
  call: (name, input) => client.call(name, input, { signal }),
})

export type ModuleClientOptions = {
  /** The backend's address. Empty for requests to the page's own origin. */
  readonly baseUrl: string
  /** Where module commands live under the address. */
  readonly rpcBasePath?: string
  readonly fetch?: (url: string, request: RequestInit) => Promise<Response>
  /** The bearer token; a function is asked anew for every call. */
  readonly token?: string | (() => string | null | undefined)
  readonly headers?: HeadersInit
}

/** Posts commands to the backend. It keeps nothing between calls and retries nothing. */
export function createModuleClient(options: ModuleClientOptions): ModuleClient {
  const { rpcBasePath = '/orpc', fetch: send = fetchInSession, token, headers } = options
  const address = withoutSlash(options.baseUrl) + withoutSlash(rpcBasePath)

  return {
    async call(name, input, { signal } = {}) {
      const requestHeaders = new Headers(headers)
      requestHeaders.set('content-type', 'application/json')
      const bearer = typeof token === 'function' ? token() : token
      if (bearer) requestHeaders.set('authorization', `Bearer ${bearer}`)

      const response = await send(`${address}/${commandPathOf(name)}`, {
        method: 'POST',
        headers: requestHeaders,
        body: JSON.stringify(input ?? {}),
        ...(signal && { signal }),
      })
      // An answer that breaks off counts as none, so that its command is sent again and not given up.
      const body = readReceived(await response.text())
      const { status } = response
      if (!response.ok) {
        const { code, message, issues } = parseOrpcError(body, status)
        throw new RpcError(code, message, status, issues)
      }
      if (body === undefined) throw new RpcError('INTERNAL', `HTTP ${status}: the answer wasn't valid JSON`, status)
      return body
    },
  }
}

/** `message.send` is posted to `message/send`. */
export const commandPathOf = (name: string): string => name.replace('.', '/')

export type OrpcError = {
  readonly code: string
  readonly message: string
  readonly issues?: readonly ValidationIssue[]
}

/** Reads an error answer. Of a body in any other form, such as a proxy's page, nothing is used. */
export function parseOrpcError(body: unknown, status: number): OrpcError {
  const { code = 'INTERNAL', message = `HTTP ${status}`, data } = OrpcErrorSchema.safeParse(body).data ?? {}
  return data?.issues ? { code, message, issues: data.issues } : { code, message }
}

const IssueSchema = z.object({
  message: z.string(),
  path: z.union([z.string(), z.array(z.union([z.string(), z.number()])).transform(path => path.join('.'))]),
})
const OrpcErrorSchema = z.object({
  code: z.string().optional(),
  message: z.string().optional(),
  data: z.object({ issues: z.array(IssueSchema).optional() }).optional(),
})

const withoutSlash = (path: string) => path.replace(/\/$/, '')
