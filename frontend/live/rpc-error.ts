import type { ValidationIssue } from '#core/schema.ts'

/** A refusal of a module call, from the backend or made by the client. */
export class RpcError extends Error {
  override readonly name = 'RpcError'
  readonly code: string
  readonly status: number
  readonly issues?: readonly ValidationIssue[]

  constructor(code: string, message: string, status: number, issues?: readonly ValidationIssue[]) {
    super(message)
    this.code = code
    this.status = status
    if (issues) this.issues = issues
  }
}

/** Whether the backend has refused the call itself. Anything else may pass: no answer, a fault of its own, too many calls. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof RpcError && error.status >= 400 && error.status < 500 && error.status !== 429
