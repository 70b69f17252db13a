import { MarkerType } from '@xyflow/react'
import { sameJson } from '#src/records/same-json.ts'
import type { DesignEdge, DesignGraph, DesignNode } from '../design/design-graph.ts'
import { BOX_HEIGHT, BOX_WIDTH } from '../design/resource-box.ts'
import type { ResourceTitle } from '../design/resource-titles.ts'
import type { FlowConnection } from './connection-edge.tsx'
import { handleSides, labelFractions, type Side, unconnected } from './connection-ends.ts'
import { connectionHint, connectionKind, connectionName } from './connection-kinds.ts'
import { type FlowResource, handlesOf } from './resource-node.tsx'

type Shown = {
  /** Resources where they are drawn, which a drag changes before the graph hears of it. */
  readonly graph: DesignGraph
  readonly titles: ReadonlyMap<string, ResourceTitle>
  readonly selected: string | null
  readonly selectedEdge: string | null
  readonly readOnly: boolean
  readonly pendingFrom: string | undefined
  readonly destinations: ReadonlySet<string>
}

const size = { width: BOX_WIDTH, height: BOX_HEIGHT }
const arrowhead = {
  type: MarkerType.ArrowClosed,
  color: 'context-stroke',
  markerUnits: 'userSpaceOnUse',
  width: 18,
  height: 18,
}
/** How near a press must be to a line. */
const HIT_WIDTH = 24

/** Turns a design into what the surface draws. What didn't change stays the same object, and isn't drawn again. */
export function flowElements() {
  const keptNodes = keeper<FlowResource>()
  const keptEdges = keeper<FlowConnection>()
  return ({ graph, titles, selected, selectedEdge, readOnly, pendingFrom, destinations }: Shown) => {
    const { nodes, edges } = graph
    const sides = handleSides(nodes, edges)
    const fractions = labelFractions(nodes, edges)
    const names = new Map(nodes.map(({ id, name }) => [id, name]))
    return {
      nodes: keptNodes(nodes, node => {
        const { id } = node
        const { source, target } = sides.get(id) ?? unconnected
        const marks = [selected === id, !readOnly, pendingFrom === id, destinations.has(id)] as const
        return [flowNode, node, titles.get(id), source, target, ...marks]
      }),
      edges: keptEdges(edges, edge => {
        const { id, from, to } = edge
        return [flowEdge, edge, names.get(from), names.get(to), fractions.get(id) ?? 0.5, selectedEdge === id, readOnly]
      }),
    }
  }
}

function flowNode(
  node: DesignNode,
  title: ResourceTitle | undefined,
  source: Side,
  target: Side,
  selected: boolean,
  editable: boolean,
  isSource: boolean,
  isDestination: boolean,
): FlowResource {
  const { id, name, x, y } = node
  const sides = { source, target }
  const shown = title ?? { title: name, tooltip: name }
  return {
    id,
    type: 'resource',
    position: { x, y },
    ...size,
    measured: size,
    handles: handlesOf(sides),
    dragHandle: '.infra-node-main',
    data: { node, shown, sides, selected, editable, isSource, isDestination },
  }
}

function flowEdge(
  edge: DesignEdge,
  source: string | undefined,
  target: string | undefined,
  fraction: number,
  selected: boolean,
  readOnly: boolean,
): FlowConnection {
  const { id, from, to, label } = edge
  const kind = connectionKind(edge)
  const name = connectionName(edge, source, target)
  return {
    id,
    type: 'connection',
    source: from,
    target: to,
    className: kind === 'configured' ? 'infra-edge-configured' : 'infra-edge-planned',
    selected,
    // Above the boxes' dots, so that its ends can be dragged.
    zIndex: selected ? 1 : 0,
    reconnectable: kind === 'planned' && !readOnly,
    markerEnd: arrowhead,
    ariaLabel: name,
    interactionWidth: HIT_WIDTH,
    data: { text: label, name, hint: connectionHint(edge), fraction, dashed: kind !== 'configured' },
  }
}

/** Makes an item again only when something that it is made of has changed. */
function keeper<Item>() {
  type Kept = { readonly parts: readonly unknown[]; readonly item: Item }
  let last = new Map<string, Kept>()
  return <Thing extends { readonly id: string }, Parts extends readonly unknown[]>(
    things: readonly Thing[],
    recipe: (thing: Thing) => readonly [make: (...parts: Parts) => Item, ...parts: Parts],
  ): Item[] => {
    const kept = new Map<string, Kept>()
    for (const thing of things) {
      const [make, ...parts] = recipe(thing)
      const before = last.get(thing.id)
      const isSame = before?.parts.every((part, index) => sameJson(part, parts[index]))
      kept.set(thing.id, before && isSame ? before : { parts, item: make(...parts) })
    }
    last = kept
    return Array.from(kept.values(), ({ item }) => item)
  }
}
