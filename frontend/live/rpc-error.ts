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
