import type { ProjectInfrastructure } from '#modules/infrastructure/data.ts'
import type { WorkspaceViews } from '#modules/infrastructure/workspace-views.ts'
import { type DesignDraft, initialDesignDraft } from './design-draft.ts'
import {
  type DesignGraph,
  designRelationshipsSchema,
  emptyDesignGraph,
  parseDesignGraph,
  readDesignGraph,
} from './design-graph.ts'
import { mergeDesignDraft } from './draft-changes.ts'
import { reconcileEdgeEvidence } from './edge-evidence.ts'

type Scan = NonNullable<ProjectInfrastructure['scan']>
type ScanResult = Omit<NonNullable<Scan['result']>, 'graph'> & { readonly graph: DesignGraph }
export type RepositoryScan = Omit<Scan, 'result'> & { readonly result?: ScanResult }

/** A project's infrastructure as the designer reads it. */
export type DesignRecord = Pick<
  ProjectInfrastructure,
  'version' | 'updatedAt' | 'updatedBy' | 'cloudflareScope' | 'cloudflareRelationships' | 'cloudflareInventoryStatus'
> & {
  readonly graph: DesignGraph
  /** There is a design that the designer can't read: it shows as empty, and must never be saved over. */
  readonly unreadable: boolean
  readonly repository?: string
  readonly canEdit: boolean
  readonly scan?: RepositoryScan
  readonly surfaces?: WorkspaceViews
}

type Reading = { readonly repository?: string; readonly canEdit: boolean }

export function normalizeInfrastructureRecord(record: ProjectInfrastructure, reading: Reading): DesignRecord
export function normalizeInfrastructureRecord(
  record: ProjectInfrastructure | undefined,
  reading: Reading,
): DesignRecord | undefined
export function normalizeInfrastructureRecord(
  record: ProjectInfrastructure | undefined,
  { repository, canEdit }: Reading,
): DesignRecord | undefined {
  if (!record) return undefined
  const { version, updatedAt, updatedBy, scan, surfaces, cloudflareScope, cloudflareInventoryStatus } = record
  const graph = readDesignGraph(record.graph)
  const relationships = designRelationshipsSchema.safeParse(record.cloudflareRelationships).data
  return {
    graph: graph ?? emptyDesignGraph(),
    unreadable: !graph,
    version,
    updatedAt,
    updatedBy,
    repository: repository ?? scan?.result?.repository,
    canEdit,
    ...(scan && { scan: readScan(scan) }),
    ...(surfaces && { surfaces }),
    ...(cloudflareScope && { cloudflareScope }),
    ...(cloudflareInventoryStatus && { cloudflareInventoryStatus }),
    ...(relationships && { cloudflareRelationships: relationships }),
  }
}

const readScan = ({ result, ...scan }: Scan): RepositoryScan => ({
  ...scan,
  ...(result && { result: { ...result, graph: parseDesignGraph(result.graph) } }),
})

/** All that is known to be configured: what was saved, and what the repository says. The later of two counts. */
export function evidenceReference(record: DesignRecord | undefined): DesignGraph {
  const found = record?.scan?.result?.graph
  return {
    nodes: [...(record?.graph.nodes ?? []), ...(found?.nodes ?? [])],
    edges: [...(record?.graph.edges ?? []), ...(found?.edges ?? [])],
  }
}

/** What the designer shows: the person's own draft, or what was saved. */
export function designerStartState(record: DesignRecord | undefined, stored: DesignDraft | undefined): DesignDraft {
  const draft = mergeDesignDraft(stored, serverDraft(record), record?.version)
  return reconciledDraft(draft, evidenceReference(record))
}

export const reconciledDraft = (draft: DesignDraft, reference: DesignGraph): DesignDraft => ({
  ...draft,
  graph: reconcileEdgeEvidence(draft.graph, reference),
  saved: reconcileEdgeEvidence(draft.saved, reference),
})

/** Until a design is saved, the one that was found in the repository waits to be. */
function serverDraft(record: DesignRecord | undefined): DesignDraft {
  if (!record) return initialDesignDraft
  const { graph: saved, version, scan } = record
  const isFound = version === 0 && scan?.result?.status === 'supported'
  return { graph: (isFound && scan.result?.graph) || saved, saved, history: [], revision: version }
}
