import type { SessionFile } from './session-items.ts'

/** One row of a working session, as a screen draws it. */
export type SessionRow =
  | (Row & {
      readonly kind: 'reply'
      readonly text: string
      /** The text is still growing. */
      readonly writing: boolean
      readonly steps: readonly SessionStep[]
    })
  | (Row & {
      readonly kind: 'person'
      readonly id: string
      readonly by: string
      readonly text: string
      readonly sending: boolean
      readonly failed: boolean
      readonly files: readonly SessionFile[]
    })
  | (Row & { readonly kind: 'wake'; readonly line: string })
  | (Row & { readonly kind: 'problem' })

type Row = { readonly key: string; readonly at?: string }

export type SessionStep = {
  readonly key: string
  readonly tool: string
  readonly ok: boolean
  /** It worked after failed tries. */
  readonly retried?: boolean
  /** What the worker said between its steps; the tool is then `say`. */
  readonly said?: string
}
