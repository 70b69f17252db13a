import { sameJson } from '#src/records/same-json.ts'
import { type DesignEdge, type DesignGraph, type DesignNode, MAX_CONNECTIONS, MAX_RESOURCES } from './design-graph.ts'
import { freshConnectionId } from './design-reducer.ts'
import { BOX_HEIGHT, BOX_WIDTH, ROW } from './resource-box.ts'

/** What I changed since `before`, and all else as others have it by now. */
export function joinDesigns(before: DesignGraph, mine: DesignGraph, theirs: DesignGraph): DesignGraph {
  const nodes = joinParts(before.nodes, mine.nodes, theirs.nodes, ({ id }) => id)
  const ids = new Set(nodes.map(({ id }) => id))
  const known = new Set([...before.nodes, ...theirs.nodes].map(({ id }) => id))
  const edges = joinParts(before.edges, mine.edges, theirs.edges, pairOf)
  return {
    nodes: nodes.reduce<DesignNode[]>(
      (placed, node) => [...placed, known.has(node.id) ? node : apart(node, placed)],
      [],
    ),
    edges: withOwnIds(edges.filter(({ from, to }) => ids.has(from) && ids.has(to))),
  }
}

/** My steps back, each with what others have saved by now: Undo takes nothing of that away. */
export const joinSteps = (before: DesignGraph, steps: readonly DesignGraph[], theirs: DesignGraph): DesignGraph[] =>
  steps
    .map(mine => joinDesigns(before, mine, theirs))
    .filter(({ nodes, edges }) => nodes.length <= MAX_RESOURCES && edges.length <= MAX_CONNECTIONS)

/** Two resources have at most one connection in the same direction. */
export const pairOf = ({ from, to }: DesignEdge) => `${from} ${to}`

type Fields = { readonly [Name in string]?: unknown }
type Part = { readonly id: string; readonly config?: Fields }

/** Those that others have come first. Who removes something doesn't take away what somebody else has changed in it. */
function joinParts<P extends Part>(before: P[], mine: P[], theirs: P[], keyOf: (part: P) => string): P[] {
  const [old, own, others] = [before, mine, theirs].map(parts => new Map(parts.map(part => [keyOf(part), part])))
  return [...new Set([...theirs, ...mine].map(keyOf))].flatMap(key => {
    const [was, part, other] = [old?.get(key), own?.get(key), others?.get(key)]
    if (sameJson(part, was)) return other ?? []
    if (sameJson(other, was)) return part ?? []
    if (!part || !other) return part ?? other ?? []
    const config = { ...other.config, ...changesOf(was?.config, part.config) }
    return { ...other, ...changesOf(was, part), id: other.id, ...(part.config && { config }) }
  })
}

const changesOf = (before: Fields = {}, after: Fields = {}) =>
  Object.fromEntries(Object.entries(after).filter(([field, value]) => !sameJson(value, before[field])))

/** Both windows put what is new at the same place. */
function apart(node: DesignNode, placed: readonly DesignNode[]): DesignNode {
  const isTaken = placed.some(({ x, y }) => Math.abs(x - node.x) < BOX_WIDTH && Math.abs(y - node.y) < BOX_HEIGHT)
  return isTaken ? apart({ ...node, y: node.y + ROW }, placed) : node
}

/** Both windows count the connections that they know. */
const withOwnIds = (edges: readonly DesignEdge[]) =>
  edges.reduce<DesignEdge[]>((named, edge) => {
    const isTaken = named.some(({ id }) => id === edge.id)
    return [...named, isTaken ? { ...edge, id: freshConnectionId([...edges, ...named]) } : edge]
  }, [])
