import type { InventoryStatus, RelationshipReport } from '#modules/infrastructure/design-graph.ts'
import type { ProjectLocation } from '#src/navigation/project-location.ts'
import type { DesignDraft } from '../design/design-draft.ts'
import type { DesignGraph, ResourceRuntime } from '../design/design-graph.ts'
import type { DesignAction } from '../design/design-reducer.ts'
import type { ScanStatus } from '../design/repository-scan.ts'
import type { CloudflareConnection } from '../optional/cloudflare-account/cloudflare-connection.ts'
import type { ViewsGateway } from '../views/runtime/views-gateway.ts'

/** What the designer shows and may do. What needs an absent member is hidden, or does nothing. */
export type DesignerInputs = {
  readonly state: DesignDraft
  readonly dispatch: (action: DesignAction) => void
  readonly readOnly?: boolean
  readonly name?: string
  /** It has the whole width. */
  readonly focused?: boolean
  /** Gets the designer's element while it shows. */
  readonly entryRef?: (element: HTMLElement | null) => void

  readonly loading?: boolean
  readonly loadError?: boolean
  readonly onRetryLoad?: () => void
  readonly refreshError?: string
  readonly onRetryRefresh?: () => void

  readonly saving?: boolean
  readonly saveError?: string
  /** Says that somebody saved a newer design. */
  readonly conflict?: string
  readonly onSave?: (byAgent: boolean) => Promise<unknown>
  readonly onSaveGraph?: (graph: DesignGraph, byAgent: boolean) => Promise<unknown>
  readonly onReload?: () => void

  readonly discovery?: ScanStatus
  readonly onDiscover?: (byAgent: boolean) => Promise<unknown>
  readonly onUseDiscovery?: () => void
  /** The way to the provider's accounts. */
  readonly cloudflare?: CloudflareConnection
  readonly inventoryStatus?: InventoryStatus
  readonly relationships?: RelationshipReport

  readonly surfaces?: ViewsGateway
  /** Asks the project's chat for a resource's dashboard. */
  readonly onGenerateView?: (
    nodeId: string,
    name: string,
    requestId: string,
    runtime: ResourceRuntime,
  ) => Promise<string>
  /** True when it made a view. */
  readonly onCreateDefaultView?: (nodeId: string, byAgent: boolean) => Promise<boolean>

  readonly initialLocation?: ProjectLocation
  readonly onLocationChange?: (location: ProjectLocation) => void
}
