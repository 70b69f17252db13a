type Placed = { readonly el: Element }

/** How many elements a walk may pass for each entry before a comparison sort is cheaper. */
const STEPS_PER_ENTRY = 32
/** From this many entries on, a walk through their common ancestor beats comparing them. */
const MANY = 16

/** The entries in the order of their elements in the document; the same list when it already is. */
export function sortByDocumentOrder<Entry extends Placed>(entries: readonly Entry[]): readonly Entry[] {
  if (entries.length < 2 || areNeighbours(entries)) return entries
  return findByWalk(entries) ?? entries.toSorted((a, b) => (precedes(a.el, b.el) ? -1 : 1))
}

/** Whether the first element comes before the second. */
export const precedes = (a: Element, b: Element): boolean =>
  (a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0

const areNeighbours = (entries: readonly Placed[]) =>
  entries.every(({ el }, index) => index === 0 || entries[index - 1]?.el.nextElementSibling === el)

/** Comparing siblings walks along them each time, so that one walk past all of them is usually quicker than a sort. */
function findByWalk<Entry extends Placed>(entries: readonly Entry[]): readonly Entry[] | undefined {
  const parent = entries[0]?.el.parentNode
  if (!parent) return undefined
  if (entries.every(({ el }) => el.parentNode === parent)) {
    return collect(entries, parent.firstElementChild, element => element.nextElementSibling)
  }
  if (entries.length < MANY) return undefined
  let ancestor: Node | null = parent
  while (ancestor && !entries.every(({ el }) => ancestor?.contains(el))) ancestor = ancestor.parentNode
  if (!ancestor) return undefined
  const walker = document.createTreeWalker(ancestor, NodeFilter.SHOW_ELEMENT)
  const next = () => {
    const node = walker.nextNode()
    return node instanceof Element ? node : null
  }
  return collect(entries, next(), next)
}

function collect<Entry extends Placed>(
  entries: readonly Entry[],
  first: Element | null,
  next: (element: Element) => Element | null,
): readonly Entry[] | undefined {
  const byElement = new Map<Element, Entry>(entries.map(entry => [entry.el, entry]))
  const found: Entry[] = []
  let steps = entries.length * STEPS_PER_ENTRY
  for (let element = first; element && steps > 0; element = next(element), steps--) {
    const entry = byElement.get(element)
    if (entry && found.push(entry) === entries.length) return found
  }
  return undefined
}
