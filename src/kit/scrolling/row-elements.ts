/** The rendered elements of a list's items. All share one observer. */
export function createRowElements(onSize: (index: number, element: HTMLElement) => void) {
  const indexes = new Map<Element, number>()
  const elements = new Map<number, HTMLElement>()
  let observer: ResizeObserver | undefined

  const forget = (element: HTMLElement) => {
    const index = indexes.get(element)
    if (index !== undefined && elements.get(index) === element) elements.delete(index)
    indexes.delete(element)
  }
  return {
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
      observer ??= new ResizeObserver(entries => {
        for (const { target } of entries) {
          const current = indexes.get(target)
          if (current !== undefined && target instanceof HTMLElement) onSize(current, target)
        }
      })
      forget(element)
      indexes.set(element, index)
      elements.set(index, element)
      observer.observe(element)
      onSize(index, element)
      return () => {
        observer?.unobserve(element)
        forget(element)
      }
    },
  }
}
