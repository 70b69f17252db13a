import type { DesignEdge, DesignNode } from '../design/design-graph.ts'
import { BOX_HEIGHT, BOX_WIDTH } from '../design/resource-box.ts'

export type Side = 'left' | 'right' | 'top' | 'bottom'
/** On which sides of its box a resource's connections arrive and leave. */
export type HandleSides = { readonly target: Side; readonly source: Side }

type Place = Pick<DesignNode, 'id' | 'x' | 'y'>
type Ends = Pick<DesignEdge, 'id' | 'from' | 'to'>

export const unconnected: HandleSides = { target: 'left', source: 'right' }

/** Each side looks towards the resources at the other ends. */
export function handleSides(nodes: readonly Place[], edges: readonly Ends[]): ReadonlyMap<string, HandleSides> {
  const places = new Map(nodes.map(node => [node.id, node]))
  const out = new Map<string, Offset>()
  const into = new Map<string, Offset>()
  for (const { from, to } of edges) {
    const source = places.get(from)
    const target = places.get(to)
    if (!source || !target) continue
    const x = target.x - source.x
    const y = target.y - source.y
    add(out, from, x, y)
    add(into, to, -x, -y)
  }
  return new Map(
    nodes.map(({ id }) => [
      id,
      { target: sideTowards(into.get(id), unconnected.target), source: sideTowards(out.get(id), unconnected.source) },
    ]),
  )
}

type Offset = { readonly x: number; readonly y: number }

function add(offsets: Map<string, Offset>, id: string, x: number, y: number) {
  const sum = offsets.get(id)
  offsets.set(id, { x: (sum?.x ?? 0) + x, y: (sum?.y ?? 0) + y })
}

function sideTowards(offset: Offset | undefined, otherwise: Side): Side {
  const across = (offset?.x ?? 0) / BOX_WIDTH
  const down = (offset?.y ?? 0) / BOX_HEIGHT
  if (across === 0 && down === 0) return otherwise
  if (Math.abs(across) >= Math.abs(down)) return across < 0 ? 'left' : 'right'
  return down < 0 ? 'top' : 'bottom'
}

/** How far along its line each label stands, so that the labels of a fan spread out. */
export function labelFractions(nodes: readonly Place[], edges: readonly Ends[]): ReadonlyMap<string, number> {
  const places = new Map(nodes.map(node => [node.id, node]))
  const fans = new Map<string, { readonly id: string; readonly distance: number }[]>()
  for (const { id, from, to } of edges) {
    const source = places.get(from)
    const target = places.get(to)
    if (!source || !target) continue
    const distance = Math.hypot(target.x - source.x, target.y - source.y)
    const fan = fans.get(from)
    if (fan) fan.push({ id, distance })
    else fans.set(from, [{ id, distance }])
  }
  const fractions = new Map<string, number>()
  for (const fan of fans.values()) {
    fan.sort((a, b) => a.distance - b.distance)
    for (const [index, { id }] of fan.entries()) fractions.set(id, (index + 0.5) / fan.length)
  }
  return fractions
}
