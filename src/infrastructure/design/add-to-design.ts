import { appTemplates } from './app-templates.ts'
import { connectionLabel } from './connection-label.ts'
import { type DesignGraph, type DesignNode, MAX_CONNECTIONS, MAX_COORDINATE, MAX_RESOURCES } from './design-graph.ts'
import { type ResourceType, resourceTypes } from './resource-types.ts'

const MOST_SUGGESTIONS = 3

/** Adds a template's resources below the lowest one of the design. */
export function insertTemplate(graph: DesignGraph, templateId: string, prefix = templateId): DesignGraph {
  const template = appTemplates.find(({ id }) => id === templateId)
  if (!template) throw new Error('Choose an available infrastructure template.')
  if (!/^[a-z\d][\w-]{0,63}$/i.test(prefix)) {
    throw new Error('Use a short letter or number prefix for template IDs.')
  }
  const taken = takenIds(graph)
  const fresh = (base: string) => {
    let id = base
    for (let copy = 2; taken.has(id); copy += 1) id = `${base}-${copy}`
    taken.add(id)
    return id
  }
  const ids = new Map(template.nodes.map(({ id }) => [id, fresh(`${prefix}-${id}`)]))
  const idOf = (id: string) => {
    const found = ids.get(id)
    if (!found) throw new Error('Template connection has no resource.')
    return found
  }
  const down = graph.nodes.length > 0 ? Math.max(...graph.nodes.map(({ y }) => y)) + 200 : 0
  const source = `Proposed template: ${template.title}`
  return {
    nodes: [...graph.nodes, ...template.nodes.map(node => ({ ...node, id: idOf(node.id), y: node.y + down, source }))],
    edges: [
      ...graph.edges,
      ...template.edges.map(({ from, to, label }) => ({
        id: fresh(`${prefix}-${from}-${to}`),
        from: idOf(from),
        to: idOf(to),
        label,
        evidence: 'draft' as const,
      })),
    ],
  }
}

/** What most often follows a resource in the templates, and isn't connected to it yet. */
export function suggestNextTypes({ nodes, edges }: DesignGraph, resourceId: string): readonly ResourceType[] {
  const source = nodes.find(({ id }) => id === resourceId)
  if (!source) return []
  const served = new Set(edges.filter(({ from }) => from === resourceId).map(({ to }) => to))
  const servedTypes = new Set(nodes.filter(({ id }) => served.has(id)).map(({ type }) => type))
  const counts = followers(source.type)
  const countOf = ({ type }: ResourceType) => counts.get(type) ?? 0
  return resourceTypes
    .filter(({ type }) => connectionLabel(source.type, type) && !servedTypes.has(type))
    .toSorted((a, b) => countOf(b) - countOf(a))
    .slice(0, MOST_SUGGESTIONS)
}

function followers(type: string): ReadonlyMap<string, number> {
  const counts = new Map<string, number>()
  for (const { nodes, edges } of appTemplates) {
    const types = new Map(nodes.map(node => [node.id, node.type]))
    for (const { from, to } of edges) {
      const next = types.get(to)
      if (next && types.get(from) === type) counts.set(next, (counts.get(next) ?? 0) + 1)
    }
  }
  return counts
}

/** Nothing when the resource, or its connection, can't be added. */
export function addConnectedResource(
  graph: DesignGraph,
  sourceId: string,
  resource: DesignNode,
  connectionId: string,
): DesignGraph | undefined {
  const source = graph.nodes.find(({ id }) => id === sourceId)
  const label = source && connectionLabel(source.type, resource.type)
  const taken = takenIds(graph)
  const isFree = connectionId && connectionId !== resource.id && !taken.has(connectionId) && !taken.has(resource.id)
  const isFull = graph.nodes.length >= MAX_RESOURCES || graph.edges.length >= MAX_CONNECTIONS
  if (!label || !isFree || isFull || !isInReach(resource)) return undefined
  const edge = { id: connectionId, from: sourceId, to: resource.id, label, evidence: 'draft' as const }
  return { nodes: [...graph.nodes, resource], edges: [...graph.edges, edge] }
}

export const isInReach = ({ x, y }: Pick<DesignNode, 'x' | 'y'>) =>
  Math.abs(x) <= MAX_COORDINATE && Math.abs(y) <= MAX_COORDINATE

const takenIds = ({ nodes, edges }: DesignGraph) => new Set([...nodes, ...edges].map(({ id }) => id))
