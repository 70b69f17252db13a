import type { ViewDefinition } from './view-definition.ts'

/** A project's saved views, as this application can show them. */
export type ViewsRecord = {
  /** What the next change names. */
  readonly revision: number
  readonly views: readonly ViewDefinition[]
  /** By which catalog each view was made, by the view's id. */
  readonly contracts?: Readonly<Record<string, unknown>>
  readonly status?: Readonly<Record<string, { readonly reason?: string }>>
}
