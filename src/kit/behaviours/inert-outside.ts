import { layerStack } from './layer-stack.ts'
import { modalState } from './modal-state.ts'
import { watchInert } from './watch-inert.ts'

/**
 * What speaks to the person stays usable. A carousel only says which slide it shows, and a log holds all that was said,
 * with its buttons.
 */
const LIVE_REGIONS =
  '[aria-live]:not([aria-live="off"], [data-slot="carousel-content"], [role="log"]),[role="status"],[role="alert"],output'

/** Makes everything inert but the elements, live regions and persistent elements, until the result is called. */
export function inertOutside(elements: readonly HTMLElement[]): () => void {
  const { body } = elements[0]?.ownerDocument ?? document
  const kept = new Set([...elements, ...body.querySelectorAll(LIVE_REGIONS), ...layerStack.persistent])
  const held = outsideOf(body, kept, holdersOf(kept)).filter(makeInert)
  return () => held.forEach(release)
}

/** The same; the kept elements can become more. */
export type Inertness = (() => void) & {
  /** Spares one more element, until the result is called. */
  readonly keep: (element: HTMLElement) => () => void
}

export function inertWithKeep(elements: readonly HTMLElement[]): Inertness {
  const kept = new Set<{ readonly element: HTMLElement }>()
  let release: (() => void) | undefined = inertOutside(elements)
  const update = () => {
    const previous = release
    if (!previous) return
    // In this order nothing is usable in between.
    release = inertOutside([...elements, ...Array.from(kept, ({ element }) => element)])
    previous()
  }
  const keep = (element: HTMLElement) => {
    const entry = { element }
    kept.add(entry)
    update()
    return () => {
      if (kept.delete(entry)) update()
    }
  }
  const dispose = () => {
    release?.()
    release = undefined
  }
  return Object.assign(dispose, { keep })
}

/** Makes one element inert until the result is called; what somebody else made inert stays so. */
export const holdInert = (element: HTMLElement): (() => void) =>
  makeInert(element) ? () => release(element) : () => {}

/** Every node that a kept element lies in, across shadow roots. */
function holdersOf(kept: Iterable<Node>): ReadonlySet<Node> {
  const holders = new Set<Node>()
  for (const element of kept) {
    for (let node = outerNode(element); node && !holders.has(node); node = outerNode(node)) holders.add(node)
  }
  return holders
}

const outerNode = (node: Node) => (node instanceof ShadowRoot ? node.host : node.parentNode)

/** The largest elements that hold no kept one. */
function outsideOf(parent: ParentNode, kept: ReadonlySet<Node>, holders: ReadonlySet<Node>): HTMLElement[] {
  return [...parent.children].flatMap(child => {
    if (kept.has(child)) return []
    const inner = [child.shadowRoot, child].flatMap(node => (node && holders.has(node) ? [node] : []))
    if (inner.length > 0) return inner.flatMap(node => outsideOf(node, kept, holders))
    return child instanceof HTMLElement ? [child] : []
  })
}

/** False for an element that somebody else made inert. */
function makeInert(element: HTMLElement): boolean {
  const known = modalState.inert.get(element)
  if (known) known.count++
  else if (element.inert) return false
  else {
    // Not every tool that finds elements by their role heeds `inert`.
    const isHidden = element.ariaHidden === null
    if (isHidden) element.ariaHidden = 'true'
    element.inert = true
    modalState.inert.set(element, { count: 1, isHidden, stopWatching: watchInert(element) })
  }
  return true
}

function release(element: HTMLElement) {
  const known = modalState.inert.get(element)
  if (!known || --known.count > 0) return
  modalState.inert.delete(element)
  if (known.isHidden) element.ariaHidden = null
  const replaced = known.stopWatching()
  // The page has set the attribute itself since, so it stays.
  const isClaimed = replaced.length > 0 && !replaced.includes(null)
  if (!isClaimed) element.inert = false
}
