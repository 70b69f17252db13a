/** One thing that happened in a working session, folded from the lines of its stream. Keys are unique within a session. */
export type SessionItem =
  | (Item & {
      readonly kind: 'message'
      readonly id: string
      readonly text: string
      readonly by: string
      readonly status: 'sending' | 'sent' | 'failed'
      readonly files: readonly SessionFile[]
    })
  | (Item & { readonly kind: 'reply'; readonly text: string; readonly status: 'writing' | 'written' | 'ended' })
  | (Item & {
      readonly kind: 'steps'
      readonly steps: readonly ToolCall[]
      /** One of them failed. */
      readonly failed: boolean
      readonly status: 'running' | 'ended'
    })
  | (Item & { readonly kind: 'wake'; readonly id: string; readonly what: string })
  | (Item & { readonly kind: 'problem' })

type Item = { readonly key: string; readonly at?: string }

type ToolCall = { readonly key: string; readonly tool: string; readonly ok: boolean }

export type SessionFile = {
  readonly key: string
  readonly name: string
  readonly type: string
  readonly size: number
  readonly width?: number
  readonly height?: number
}
