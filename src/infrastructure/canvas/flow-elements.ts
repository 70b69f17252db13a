import { MarkerType } from '@xyflow/react'
import { sameJson } from '#src/records/same-json.ts'
import type { DesignEdge, DesignGraph, DesignNode } from '../design/design-graph.ts'
import { BOX_HEIGHT, BOX_WIDTH } from '../design/resource-box.ts'
import type { ResourceTitle } from '../design/resource-titles.ts'
import type { FlowConnection } from './connection-edge.tsx'
import { type HandleSides, handleSides, labelFractions } from './connection-ends.ts'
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
const unconnected: HandleSides = { target: 'left', source: 'right' }

/** Turns a design into what the surface draws. What didn't change stays the same object, and isn't drawn again. */
export function flowElements() {
  const keepNodes = keeper<FlowResource>()
  const keepEdges = keeper<FlowConnection>()
  return (shown: Shown) => {
    const { nodes, edges } = shown.graph
    const sides = handleSides(nodes, edges)
    const fractions = labelFractions(nodes, edges)
    const byId = new Map(nodes.map(node => [node.id, node]))
    return {
      nodes: keepNodes(nodes.map(node => flowNode(node, sides.get(node.id) ?? unconnected, shown))),
      edges: keepEdges(edges.map(edge => flowEdge(edge, byId, fractions.get(edge.id) ?? 0.5, shown))),
    }
  }
}

function flowNode(node: DesignNode, sides: HandleSides, shown: Shown): FlowResource {
  const { id, name, x, y } = node
  return {
    id,
    type: 'resource',
    position: { x, y },
    ...size,
    measured: size,
    handles: handlesOf(sides),
    dragHandle: '.infra-node-main',
    data: {
      node,
      shown: shown.titles.get(id) ?? { title: name, tooltip: name },
      sides,
      selected: shown.selected === id,
      editable: !shown.readOnly,
      isSource: shown.pendingFrom === id,
      isDestination: shown.destinations.has(id),
    },
  }
}

function flowEdge(
  edge: DesignEdge,
  nodes: ReadonlyMap<string, DesignNode>,
  fraction: number,
  { selectedEdge, readOnly }: Shown,
): FlowConnection {
  const { id, from, to, label } = edge
  const kind = connectionKind(edge)
  const name = connectionName(edge, nodes.get(from), nodes.get(to))
  return {
    id,
    type: 'connection',
    source: from,
    target: to,
    className: kind === 'configured' ? 'infra-edge-configured' : 'infra-edge-planned',
    selected: selectedEdge === id,
    reconnectable: kind === 'planned' && !readOnly,
    markerEnd: arrowhead,
    ariaLabel: name,
    interactionWidth: HIT_WIDTH,
    data: { text: label, name, hint: connectionHint(edge), fraction, dashed: kind !== 'configured' },
  }
}

function keeper<Item extends { readonly id: string }>() {
  let last = new Map<string, Item>()
  return (items: readonly Item[]): Item[] => {
    const kept = items.map(item => {
      const before = last.get(item.id)
      return before && sameJson(before, item) ? before : item
    })
    last = new Map(kept.map(item => [item.id, item]))
    return kept
  }
}
