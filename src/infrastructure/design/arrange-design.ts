import { graphlib, layout } from '@dagrejs/dagre'
import type { DesignGraph, DesignNode } from './design-graph.ts'
import { BOX_HEIGHT, BOX_WIDTH } from './resource-box.ts'

type Point = { readonly x: number; readonly y: number }
type Centre = Point & { readonly id: string }
type Drawing = { readonly centres: readonly Centre[]; readonly height: number }

const MARGIN = 60
const COLUMN = 320
/** Between the tops of resources in a column that was wrapped. */
const WRAPPED_ROW = 140
const LOOSE_ROW = 160

/** Connected resources stand in layers from left to right, the others in a grid below them. */
export function arrangeDesign(graph: DesignGraph): DesignGraph {
  const ids = new Set(graph.nodes.map(({ id }) => id))
  const links = graph.edges.filter(({ from, to }) => ids.has(from) && ids.has(to))
  const ends = new Set(links.flatMap(({ from, to }) => [from, to]))
  const connected = graph.nodes.filter(({ id }) => ends.has(id))
  const loose = graph.nodes.filter(({ id }) => !ends.has(id))

  const { centres, height } = wrapped(layered(connected, links), Math.ceil(Math.sqrt(connected.length)))
  const places = new Map<string, Point>(
    centres.map(({ id, x, y }) => [id, { x: x - BOX_WIDTH / 2, y: y - BOX_HEIGHT / 2 }]),
  )
  const top = connected.length > 0 ? height + 80 : MARGIN
  const columns = Math.max(1, Math.ceil(Math.sqrt(loose.length)))
  for (const [index, { id }] of loose.entries()) {
    places.set(id, {
      x: MARGIN + (index % columns) * COLUMN,
      y: top + Math.floor(index / columns) * LOOSE_ROW,
    })
  }
  return { ...graph, nodes: graph.nodes.map(node => ({ ...node, ...places.get(node.id) })) }
}

function layered(nodes: readonly DesignNode[], links: DesignGraph['edges']): Drawing {
  if (nodes.length === 0) return { centres: [], height: 0 }
  const drawing = new graphlib.Graph({ multigraph: true })
  drawing.setGraph({ rankdir: 'LR', ranksep: 100, nodesep: 60, marginx: MARGIN, marginy: MARGIN })
  for (const { id } of nodes) drawing.setNode(id, { width: BOX_WIDTH, height: BOX_HEIGHT })
  for (const { id, from, to } of links) drawing.setEdge(from, to, {}, id)
  layout(drawing)
  return {
    centres: nodes.map(({ id }) => {
      const { x, y } = drawing.node(id)
      return { id, x, y }
    }),
    height: drawing.graph().height ?? 0,
  }
}

/** No column is higher than `most`: one that would be is wrapped into several, and pushes the next ones right. */
function wrapped(drawing: Drawing, most: number): Drawing {
  const columns = [...Map.groupBy(drawing.centres, ({ x }) => x)].toSorted(([a], [b]) => a - b)
  if (columns.every(([, column]) => column.length <= most)) return drawing
  let shift = 0
  const centres = columns.flatMap(([x, column]) => {
    const left = x + shift
    const top = 100 + (most - Math.min(most, column.length)) * (WRAPPED_ROW / 2)
    shift += (Math.ceil(column.length / most) - 1) * COLUMN
    return column
      .toSorted((a, b) => a.y - b.y)
      .map(({ id }, index) => ({
        id,
        x: left + Math.floor(index / most) * COLUMN,
        y: top + (index % most) * WRAPPED_ROW,
      }))
  })
  return { centres, height: 120 + most * WRAPPED_ROW }
}
