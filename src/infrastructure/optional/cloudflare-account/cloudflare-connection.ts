import type { CloudflareBinding, DesignGraph } from '../../design/design-graph.ts'

/** Where a discovery reads on. Each page is an opaque value of the connection's. */
export type DiscoveryStep = { readonly offset: number; readonly page?: unknown }

/** What one step of a discovery has found. */
export type DiscoveryPage = {
  readonly graph: DesignGraph
  /** Collections read so far, and in all. */
  readonly checked: number
  readonly total: number
  readonly warnings: readonly string[]
  /** Handed back with the next step. */
  readonly queries: unknown
  readonly nextOffset: number | null
  readonly continuations?: readonly DiscoveryStep[]
}

/** A resource of the account. Those that a discovery has found know the step that found them. */
export type DiscoveredResource = Partial<DiscoveryStep> & {
  readonly id: string
  readonly name: string
  readonly kind: string
}

/** Resources that one step has found. */
export type ResourceSelection = Partial<DiscoveryStep> & { readonly nodeIds: readonly string[] }

export type CloudflareAccount = { readonly id: string; readonly name: string }

/** A project's way to its provider's accounts. A control whose operation is missing isn't shown. */
export type CloudflareConnection = {
  /** Gives the address at which to sign in, or nothing when that has been done. */
  readonly connect: () => Promise<string | null | undefined>
  /** Fails when the connection doesn't work. */
  readonly check: () => Promise<{ readonly name?: string; readonly email?: string }>
  readonly accounts?: (
    page: number,
  ) => Promise<{ readonly accounts: readonly CloudflareAccount[]; readonly more: boolean }>
  readonly discover?: (accountId: string, offset: number, queries: unknown, page: unknown) => Promise<DiscoveryPage>
  readonly select?: (accountId: string, groups: readonly ResourceSelection[], queries: unknown) => Promise<unknown>
  readonly scope?: CloudflareBinding
  /** The project's own, so far. */
  readonly resources?: readonly DiscoveredResource[]
  readonly onDiscovered?: () => void
}
