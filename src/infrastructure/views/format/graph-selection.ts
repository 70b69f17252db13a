import { z } from '#core/zod.ts'
import type { A2uiAction } from '#src/agent/surfaces/surface-host.ts'
import {
  type DesignEdge,
  type DesignGraph,
  type DesignNode,
  isConfiguredEdge,
  isInferredEdge,
} from '../../design/design-graph.ts'
import { type GraphComponent, graphComponentSchema, isGraphEvent } from './view-components.ts'
import type { ViewDefinition } from './view-definition.ts'
import { nodeId } from './view-fields.ts'

export type GraphSelection = {
  readonly graph: DesignGraph
  readonly groups: readonly { readonly label: string; readonly nodes: readonly DesignNode[] }[]
  readonly highlighted: ReadonlySet<string>
}

type Selector = Pick<GraphComponent, 'nodeIds' | 'filter' | 'neighborhood' | 'groupBy' | 'highlightNodeIds'>

/** The part of the project's graph that a component shows. */
export function viewGraphSelection(graph: DesignGraph, selector: Selector): GraphSelection {
  const { nodeIds, filter, neighborhood, groupBy = 'none', highlightNodeIds = [] } = selector
  const known = new Set(graph.nodes.map(({ id }) => id))
  const named = [...(nodeIds ?? []), ...highlightNodeIds, ...(neighborhood ? [neighborhood.nodeId] : [])]
  if (!named.every(id => known.has(id))) {
    throw new Error(
      'This graph references a resource that is no longer in this project. Review its saved selector; its definition is kept.',
    )
  }
  const followed = graph.edges.filter(edge => filter?.evidence?.includes(evidenceOf(edge)) ?? true)
  const base: ReadonlySet<string> = nodeIds ? new Set(nodeIds) : known
  const within = neighborhood ? neighbors(neighborhood, base, followed) : base
  const nodes = graph.nodes.filter(node => within.has(node.id) && passes(node, filter))
  const shown = new Set(nodes.map(({ id }) => id))
  const labels = new Set(nodes.map(node => groupOf(node, groupBy)))
  return {
    graph: { nodes, edges: followed.filter(({ from, to }) => shown.has(from) && shown.has(to)) },
    groups: Array.from(labels, label => ({ label, nodes: nodes.filter(node => groupOf(node, groupBy) === label) })),
    highlighted: new Set(highlightNodeIds),
  }
}

/** What nothing confirms is a plan, whatever it says of itself. */
function evidenceOf(edge: DesignEdge): DesignEdge['evidence'] {
  if (isConfiguredEdge(edge)) return 'configured'
  return isInferredEdge(edge) ? 'inferred' : 'draft'
}

function neighbors(
  { nodeId: start, direction, hops }: NonNullable<Selector['neighborhood']>,
  base: ReadonlySet<string>,
  edges: readonly DesignEdge[],
): ReadonlySet<string> {
  const inside = edges.filter(({ from, to }) => base.has(from) && base.has(to))
  const found = new Set(base.has(start) ? [start] : [])
  for (let hop = 0; hop < hops; hop += 1) {
    const before = new Set(found)
    for (const { from, to } of inside) {
      if (direction !== 'incoming' && before.has(from)) found.add(to)
      if (direction !== 'outgoing' && before.has(to)) found.add(from)
    }
  }
  return found
}

const kindOf = ({ kind, type }: DesignNode) => kind ?? type
const environmentOf = ({ runtime }: DesignNode) => runtime?.cloudflare?.environmentId

function passes(node: DesignNode, filter: Selector['filter'] = {}): boolean {
  const { search = '', kinds, appIds, environmentIds } = filter
  const isAmong = (values: readonly string[] | undefined, value: string | undefined) =>
    !values || (value !== undefined && values.includes(value))
  const words = [node.name, node.id, node.type, node.kind ?? '']
  return (
    isAmong(kinds, kindOf(node)) &&
    isAmong(appIds, node.runtime?.appId) &&
    isAmong(environmentIds, environmentOf(node)) &&
    words.some(word => word.toLowerCase().includes(search.toLowerCase()))
  )
}

function groupOf(node: DesignNode, groupBy: NonNullable<Selector['groupBy']>): string {
  if (groupBy === 'none') return 'Resources'
  if (groupBy === 'kind') return kindOf(node)
  return (groupBy === 'app' ? node.runtime?.appId : environmentOf(node)) ?? 'Unassigned'
}

type GraphNavigation = { readonly nodeId: string; readonly kind: 'select' | 'open' }

const navigations = {
  graph_select: { kind: 'select', handler: 'onSelect' },
  graph_open: { kind: 'open', handler: 'onOpen' },
} as const
const navigationContext = z.strictObject({ nodeId })

/** Where an event of a view's graph leads; nothing when it is another event. It leads only to what the graph shows. */
export function graphViewAction(
  view: ViewDefinition,
  graph: DesignGraph,
  { action }: A2uiAction,
): GraphNavigation | undefined {
  if (!isGraphEvent(action.name)) return undefined
  const { kind, handler } = navigations[action.name]
  const component = view.components
    .filter(part => part.component === 'Graph')
    .map(part => graphComponentSchema.parse(part))
    .find(({ id }) => id === action.sourceComponentId)
  const { nodeId: target } = navigationContext.parse(action.context)
  const isShown =
    action.surfaceId === view.id &&
    component?.[handler] !== undefined &&
    viewGraphSelection(graph, component).graph.nodes.some(({ id }) => id === target)
  if (!isShown) throw new Error('Choose a resource from this view’s current authorized graph.')
  return { nodeId: target, kind }
}
