/** Tells an agent in a sentence why a step or a query failed, and what to do instead. */
export class AgentError extends Error {
  override readonly name = 'AgentError'
  /** What was asked for isn't there; it may be behind something closed. */
  readonly isNotFound: boolean

  constructor(message: string, { isNotFound = false } = {}) {
    super(message)
    this.isNotFound = isNotFound
  }
}

/** Nothing on the page is called like that. */
export class NotFoundError extends AgentError {
  /** For an agent that also learns what closed sections hold. */
  readonly short: string

  constructor(message: string, short: string) {
    super(message, { isNotFound: true })
    this.short = short
  }
}

export const notFound = (message: string) => new AgentError(message, { isNotFound: true })

export const isNotFound = (error: unknown): error is AgentError => error instanceof AgentError && error.isNotFound
