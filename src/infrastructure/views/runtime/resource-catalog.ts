type Effect = 'read' | 'write'

/** What one resource of the project lets views do. */
export type CatalogNode = {
  readonly nodeId: string
  readonly name: string
  readonly available: boolean
  readonly operations?: readonly ('inspect' | 'execute' | 'activity' | 'releases' | 'usage' | 'capability')[]
  readonly actions: readonly { readonly id: string; readonly label: string; readonly effect: Effect }[]
  readonly capabilities?: readonly {
    readonly id: string
    readonly version: string
    readonly title: string
    readonly effect: Effect
  }[]
}

export type ResourceCatalog = {
  /** Of the saved views for which it holds. */
  readonly revision: number
  readonly nodes: readonly CatalogNode[]
}
