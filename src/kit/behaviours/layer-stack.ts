import { inNextTask } from '#kit/core/state/later.ts'
import { pageSingleton } from '#kit/core/input/page-singleton.ts'
import type { Layer } from './layer.ts'
import type { SharedHolds } from './shared-hold.ts'

type LayerStack = {
  /** In the order of their pushes: open layers, and closed ones that are still mounted. */
  stack: readonly Layer[]
  readonly listening: SharedHolds<Document>
  readonly persistent: Set<HTMLElement>
  pushed: number
  escapeAt: number
  closed: HTMLElement | undefined
}

export const layerStack = pageSingleton<LayerStack>('ui-sdk.layers@2', () => ({
  stack: [],
  listening: new Map(),
  persistent: new Set(),
  pushed: 0,
  escapeAt: -Infinity,
  closed: undefined,
}))

/** The open layers, the topmost last. */
export const activeLayers = (): readonly Layer[] => layerStack.stack.filter(layer => layer.active)

/** How many layers were ever pushed: tells later whether another one was. */
export const pushCount = (): number => layerStack.pushed

export function topmostLayerOf(node: Node): Layer | undefined {
  const nodes = outerNodes(node)
  return activeLayers().findLast(layer => nodes.some(outer => layer.contains(outer)))
}

/** Whether the node counts as inside the layer, or inside one that was opened from it. */
export const layerContains = (layer: Layer, node: Node, event?: Event): boolean =>
  containsAny(layer, outerNodes(node), event)

function containsAny(layer: Layer, nodes: readonly Node[], event?: Event): boolean {
  if (nodes.some(node => layer.contains(node, event))) return true
  const children = activeLayers().filter(({ parent }) => parent === layer)
  return children.some(child => nodes.some(node => child.covers(node)) || containsAny(child, nodes, event))
}

/** Whether the layer, or one that it was opened from, stays usable while the other one keeps the page inert. */
export function isAbove(layer: Layer, other: Layer): boolean {
  for (let outer: Layer | undefined = layer; outer; outer = outer.parent) {
    if (outer === other || (outer.keep && outer.order > other.order)) return true
  }
  return false
}

/** Notes where focus returns after a popup closed, for one that opens in the same task. */
export function markClosed(element: HTMLElement | undefined) {
  layerStack.closed = element
  inNextTask(() => {
    if (layerStack.closed === element) layerStack.closed = undefined
  })
}
export const lastClosedTarget = (): HTMLElement | undefined => layerStack.closed

/** The node, then the slots and shadow hosts that hold it, from the inside out. */
function outerNodes(node: Node): readonly Node[] {
  const nodes = [node]
  for (let inner: Node | null = node; inner;) {
    const holder: Node | null = slotOf(inner) ?? (inner instanceof ShadowRoot ? inner.host : null)
    if (holder) nodes.push(holder)
    inner = holder ?? inner.parentNode
  }
  return nodes
}

const slotOf = (node: Node) => (node instanceof Element || node instanceof Text ? node.assignedSlot : null)
