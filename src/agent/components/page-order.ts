import { precedes, sortByDocumentOrder } from '#kit/core/parts/document-order.ts'

type Placed = { readonly el: Element }

/** The entries as they follow each other on the page; those that share an element keep their order. */
export function inPageOrder<Entry extends Placed>(entries: readonly Entry[]): readonly Entry[] {
  const byElement = Map.groupBy(entries, ({ el }) => el)
  const places = Array.from(byElement.keys(), el => ({ el }))
  const isFlat = places.every(({ el }) => el.getRootNode() === el.ownerDocument)
  const sorted = isFlat ? sortByDocumentOrder(places) : places.toSorted((a, b) => compare(pathOf(a.el), pathOf(b.el)))
  return sorted.flatMap(({ el }) => byElement.get(el) ?? [])
}

/** The element after the hosts of the shadow trees that it lies in, from the outermost on. */
function pathOf(element: Element): readonly Element[] {
  const root = element.getRootNode()
  return root instanceof ShadowRoot ? [...pathOf(root.host), element] : [element]
}

function compare(a: readonly Element[], b: readonly Element[]): number {
  const index = a.findIndex((element, level) => element !== b[level])
  const [first, second] = [a[index], b[index]]
  if (!first || !second) return a.length - b.length
  return precedes(first, second) ? -1 : 1
}
