/** A change that was prepared for review. */
export type OperationPreview = {
  /** Handed back once, when the change is confirmed. */
  readonly proposal: string
  readonly warning?: string
  /** Milliseconds since 1970. */
  readonly expiresAt: number
  readonly operation: { readonly id: string; readonly title: string }
  readonly target: { readonly nodeId: string; readonly name: string }
  /** What will be submitted, without its private values. */
  readonly submitted: unknown
  readonly related: readonly {
    readonly id: string
    readonly nodeId: string
    readonly name: string
    readonly relationship: string
    readonly evidence: 'configured' | 'inferred' | 'draft'
  }[]
  readonly moreRelated: boolean
  readonly impact: 'unknown'
  /** The provider's request, when it is known exactly. */
  readonly reviewedRequest?: { readonly method: string; readonly target: string; readonly warning: string }
}
