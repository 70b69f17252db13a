import { z } from '#core/zod.ts'
import { count, filledText, id, textUpTo } from '../fields.ts'
import { CloudflareBinding, DesignGraph, InventoryStatus, RelationshipReport } from './design-graph.ts'
import { AnalyticsMetadata, DiscoveryPlan, InventoryIdentity, RelationshipPlan } from './discovery-data.ts'
import { pastTime } from './fields.ts'
import { WorkspaceViews } from './workspace-views.ts'

/** What the linked repository says about the infrastructure. */
export const ScanResult = z.object({
  status: z.enum(['supported', 'unsupported']),
  graph: DesignGraph,
  repository: filledText(300),
  revision: filledText(120),
  checkedAt: pastTime,
  summary: textUpTo(2000),
  warnings: z.array(textUpTo(1000)).max(200),
})

export const scanError = textUpTo(500)

export const ScanState = z.object({
  status: z.enum(['scanning', 'ready', 'error']),
  fingerprint: textUpTo(2000).describe('What was scanned'),
  token: filledText(200).describe('Ends the scan that runs'),
  startedAt: pastTime,
  result: ScanResult.optional(),
  error: scanError.optional(),
})

/** A place's design, and what was learnt about what really runs. */
export type ProjectInfrastructure = z.output<typeof ProjectInfrastructure>
export const ProjectInfrastructure = z.object({
  placeId: id,
  graph: DesignGraph,
  version: count.describe('What the next save names'),
  updatedAt: pastTime,
  updatedBy: z.string(),
  scan: ScanState.optional(),
  surfaces: WorkspaceViews.optional(),
  cloudflareDiscovered: DesignGraph.optional(),
  cloudflareScope: CloudflareBinding.optional(),
  cloudflareDiscoveryPlan: DiscoveryPlan.optional(),
  cloudflareInventoryIdentities: z.array(InventoryIdentity).max(32).optional(),
  cloudflareRelationshipPlan: RelationshipPlan.optional(),
  cloudflareAnalyticsMetadata: z.array(AnalyticsMetadata).max(20).optional(),
  cloudflareRelationships: RelationshipReport.optional(),
  cloudflareInventoryStatus: InventoryStatus.optional(),
})
