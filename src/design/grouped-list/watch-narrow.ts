/** Marks the element with `data-narrow` while it is no wider than the CSS length. */
export function watchNarrow(element: HTMLElement, narrowWidth: string): () => void {
  const limit = measureLength(element, narrowWidth)
  const mark = (width: number) => element.toggleAttribute('data-narrow', width <= limit)
  let frame: number | undefined
  const observer = new ResizeObserver(() => {
    // The mark may change the height: the browser reports that as an error while it is still observing.
    frame = requestAnimationFrame(() => mark(element.clientWidth))
  })
  mark(element.clientWidth)
  observer.observe(element)
  return () => {
    observer.disconnect()
    if (frame !== undefined) cancelAnimationFrame(frame)
  }
}

function measureLength(element: HTMLElement, length: string): number {
  const ruler = element.ownerDocument.createElement('div')
  ruler.style.cssText = 'position:absolute;visibility:hidden'
  ruler.style.width = length
  element.append(ruler)
  const { width } = ruler.getBoundingClientRect()
  ruler.remove()
  return width
}
