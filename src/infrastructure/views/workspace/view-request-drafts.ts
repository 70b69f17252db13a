import type { GeneratedView } from '../runtime/views-gateway.ts'

/** What a person asks of a new view, and what came of it so far. */
export type ViewRequestDraft = {
  readonly nodeIds: readonly string[]
  readonly instructions: string
  /** The person went back to the request, and the earlier result is kept. */
  readonly editing?: boolean
  readonly generated?: GeneratedView
  readonly busy: boolean
  readonly error?: string
}

export type ViewRequestDrafts = {
  readonly get: (key: string) => ViewRequestDraft | undefined
  readonly subscribe: (listener: () => void) => () => void
  readonly clear: (key: string) => void
  /** Changes the draft, or the initial one where there is none yet. */
  readonly change: (key: string, initial: ViewRequestDraft, changes: Partial<ViewRequestDraft>) => void
}
