import { sameJson } from '#src/records/same-json.ts'
import { connectionLabel } from './connection-label.ts'
import { type DesignDraft, hasUnsavedChanges } from './design-draft.ts'
import type { DesignGraph } from './design-graph.ts'
import { type DesignAction, designReducer } from './design-reducer.ts'
import { reconcileEdgeEvidence } from './edge-evidence.ts'
import { pairOf } from './join-designs.ts'

type SavedDesign = { readonly graph: DesignGraph; readonly version: number }

/** `base` is the draft that the person saw. */
export type DraftChange = { readonly base: DesignDraft } & (
  | { readonly type: 'edit'; readonly action: DesignAction }
  /** The person wants the newer design. */
  | { readonly type: 'reload'; readonly result: SavedDesign }
  | { readonly type: 'persisted'; readonly submitted: DesignGraph; readonly result: SavedDesign }
)

export function updateDesignDraft(current: DesignDraft | undefined, change: DraftChange): DesignDraft {
  const draft = current ?? change.base
  if (change.type === 'edit') return designReducer(draft, change.action)
  const { graph: saved, version: revision } = change.result
  if (change.type === 'reload') return { graph: saved, saved, revision, history: [...draft.history, draft.graph] }
  if (sameJson(draft.graph, change.submitted)) return { graph: saved, saved, revision, history: [] }
  // What was edited while the save ran waits for the next one.
  return { ...draft, saved: change.submitted, revision }
}

/** Which draft to go on from. `version` is that of the saved design, if it is known. */
export function mergeDesignDraft(
  stored: DesignDraft | undefined,
  server: DesignDraft,
  version: number | undefined,
): DesignDraft {
  if (!stored) return server
  const isAdopted =
    version !== undefined &&
    version > stored.revision &&
    server.revision === version &&
    !hasUnsavedChanges(server) &&
    sameJson(stored.graph, server.saved)
  if (isAdopted) return { ...stored, saved: server.saved, revision: version }
  const isKept =
    version === undefined ||
    stored.revision > version ||
    hasUnsavedChanges(stored) ||
    // Without changes it may still be a decision: against the design that was found.
    (stored.revision === version && (stored.history.length > 0 || hasUnsavedChanges(server)))
  return isKept ? stored : server
}

/** Adds what was found in the repository; what is there already stays as it is. */
export function mergeDiscoveredGraph(current: DesignGraph, discovered: DesignGraph): DesignGraph {
  const known = new Set(current.nodes.map(({ id }) => id))
  const nodes = [...current.nodes, ...discovered.nodes.filter(({ id }) => !known.has(id))]
  const types = new Map(nodes.map(({ id, type }) => [id, type]))
  const ids = new Set(current.edges.map(({ id }) => id))
  const joined = new Set(current.edges.map(pairOf))
  const added = discovered.edges.filter(edge => {
    const from = types.get(edge.from)
    const to = types.get(edge.to)
    const fits = from && to && edge.from !== edge.to && connectionLabel(from, to)
    if (!fits || ids.has(edge.id) || joined.has(pairOf(edge))) return false
    ids.add(edge.id)
    joined.add(pairOf(edge))
    return true
  })
  return { nodes, edges: [...current.edges, ...reconcileEdgeEvidence({ nodes, edges: added }, discovered).edges] }
}
