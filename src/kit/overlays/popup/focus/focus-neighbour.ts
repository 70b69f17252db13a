import { focusables, follows } from '#kit/behaviours/focusables.ts'

const FIELD = ':read-write, [role="combobox"]'

type Place = { readonly node: Element; readonly previous: Element | null; readonly next: Element | null }
/** Where an element stood: its own place, then that of everything around it, up to the body. */
export type Surroundings = readonly Place[]

export function surroundingsOf(element: Element): Surroundings {
  const places: Place[] = []
  for (let node: Element | null = element; node; node = node.parentElement) {
    places.push({ node, previous: node.previousElementSibling, next: node.nextElementSibling })
    if (node === element.ownerDocument.body) break
  }
  return places
}

type NeighbourOptions = {
  /** Nothing in it is taken. */
  readonly content?: Element
  /** Looks only where nothing else has changed around the gap. */
  readonly strict?: boolean
}
/** What comes before the neighbours in an element that stood around the gap; asked further and further out. */
export type FocusHome = (scope: Element) => HTMLElement | null | undefined

let home: FocusHome | undefined

/** Says where the page's keys are at home. */
export const setFocusHome = (own: FocusHome | undefined): void => void (home = own)

/** The element that takes the focus in place of one that is gone or can't be focused. */
export function focusNeighbour(surroundings: Surroundings, options: NeighbourOptions = {}): HTMLElement | undefined {
  const { content, strict = false } = options
  const [own] = surroundings
  if (!own) return undefined
  const nodes = surroundings.map(({ node }) => node)
  if (own.node.isConnected && !content?.contains(own.node)) {
    return findIn(nodes.slice(1), options, others => {
      const around = others.filter(other => !own.node.contains(other))
      return around.find(isAfter(own.node)) ?? around.findLast(other => !follows(other, own.node))
    })
  }
  const removed = nodes.findIndex((node, index) => !node.isConnected && nodes[index + 1]?.isConnected)
  const place = surroundings[removed]
  const parent = nodes[removed + 1]
  if (!place || !parent || (strict && !isIntact(place, parent))) return undefined
  const previous = place.previous?.parentNode === parent ? place.previous : undefined
  const next = place.next?.parentNode === parent ? place.next : undefined
  // What came in its place is behind the gap.
  const isBehindGap = previous ? isAfter(previous) : isFrom((place.previous && next) || parent)
  return findIn(nodes.slice(removed + 1), options, (others, scope) => {
    const behind = others.find(isBehindGap)
    const before = others.findLast(other => !isBehindGap(other))
    // Further out, Tab leads from what stands before the gap into what is still loading there.
    return scope === parent ? (behind ?? before) : (before ?? behind)
  })
}

/** Looks further and further out. No field is taken: it would get the keys that were meant for something else. */
function findIn(
  scopes: readonly Element[],
  { content }: NeighbourOptions,
  find: (focusable: readonly HTMLElement[], scope: Element) => HTMLElement | undefined,
): HTMLElement | undefined {
  for (const scope of scopes) {
    const suits = (element: HTMLElement) => !content?.contains(element) && !element.matches(FIELD)
    const found = home?.(scope) ?? find(focusables(scope).filter(suits), scope)
    if (found) return found
  }
  return undefined
}

function isIntact({ previous, next }: Place, parent: Element): boolean {
  if (next) return next.parentNode === parent && next.previousElementSibling === previous
  return parent.lastElementChild === previous
}

const isFrom = (start: Element) => (element: Element) => element === start || follows(element, start)
const isAfter = (start: Element) => (element: Element) => follows(element, start) && !start.contains(element)
