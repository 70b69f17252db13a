export type RowSize = { readonly index: number; readonly width: number; readonly height: number }

/** The rendered elements of a list's items. All share one observer. */
export function createRowElements(onSizes: (sizes: readonly RowSize[]) => void) {
  const indexes = new Map<Element, number>()
  const elements = new Map<number, HTMLElement>()
  let observer: ResizeObserver | undefined
  let added = new Set<Element>()

  const measure = (measured: Iterable<Element>) => {
    const sizes: RowSize[] = []
    for (const element of measured) {
      const index = indexes.get(element)
      if (index === undefined) continue
      const { width, height } = element.getBoundingClientRect()
      sizes.push({ index, width, height })
    }
    onSizes(sizes)
  }
  const forget = (element: HTMLElement) => {
    const index = indexes.get(element)
    if (index !== undefined && elements.get(index) === element) elements.delete(index)
    indexes.delete(element)
  }
  return {
    /** Measures those that came since the last time, all at once. */
    measureAdded: () => {
      if (added.size === 0) return
      const measured = added
      added = new Set()
      measure(measured)
    },
    byIndex: elements as ReadonlyMap<number, HTMLElement>,
    /** The item whose element holds the node. */
    indexAt: (node: Node | null): number | undefined => {
      for (let inner = node; inner; inner = inner.parentNode) {
        const index = inner instanceof Element ? indexes.get(inner) : undefined
        if (index !== undefined) return index
      }
      return undefined
    },
    add: (index: number, element: HTMLElement): (() => void) => {
      observer ??= new ResizeObserver(entries => measure(entries.map(({ target }) => target)))
      forget(element)
      indexes.set(element, index)
      elements.set(index, element)
      observer.observe(element)
      added.add(element)
      return () => {
        observer?.unobserve(element)
        added.delete(element)
        forget(element)
      }
    },
  }
}
