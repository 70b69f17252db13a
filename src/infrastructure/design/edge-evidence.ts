import type { DesignEdge, DesignGraph, DesignNode } from './design-graph.ts'

/** A connection stays confirmed only while both of its resources are what was looked at. */
export function reconcileEdgeEvidence(graph: DesignGraph, reference: DesignGraph | undefined): DesignGraph {
  const knownNodes = new Map(reference?.nodes.map(node => [node.id, node]))
  const knownEdges = new Map(reference?.edges.map(edge => [edge.id, edge]))
  const same = new Set(graph.nodes.filter(node => isSameResource(node, knownNodes.get(node.id))).map(({ id }) => id))
  const edges = graph.edges.map(edge => {
    const known = knownEdges.get(edge.id)
    const holds =
      known?.from === edge.from &&
      known.to === edge.to &&
      known.label === edge.label &&
      same.has(edge.from) &&
      same.has(edge.to)
    return withEvidence(edge, holds && edge.evidence !== 'draft' ? known : undefined)
  })
  return edges.every((edge, index) => edge === graph.edges[index]) ? graph : { ...graph, edges }
}

function isSameResource({ type, setting, source, runtime }: DesignNode, known: DesignNode | undefined): boolean {
  return (
    known?.type === type &&
    known.setting === setting &&
    known.source === source &&
    (!known.runtime?.cloudflare || JSON.stringify(known.runtime) === JSON.stringify(runtime))
  )
}

function withEvidence(edge: DesignEdge, known: DesignEdge | undefined): DesignEdge {
  const { evidence, provenance } = known ?? { evidence: 'draft' as const, provenance: undefined }
  if (edge.evidence === evidence && edge.provenance === provenance) return edge
  const { provenance: _, ...rest } = edge
  return { ...rest, evidence, ...(provenance && { provenance }) }
}
