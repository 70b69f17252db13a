/** The scroll position that shows an item with the least movement, between the paddings of its viewport. */
export function scrollOffsetToShow(
  scroll: number,
  viewport: number,
  start: number,
  size: number,
  before = 0,
  after = 0,
): number {
  if (start < scroll + before) return Math.max(0, start - before)
  const end = start + size + after
  return end > scroll + viewport ? Math.max(0, end - viewport) : scroll
}

/** Scrolls the nearest scrolling ancestor, up to and with `stop`, just enough to show the element. Nothing else moves. */
export function scrollIntoViewWithin(element: Element, stop?: Element) {
  for (let scroller = element.parentElement; scroller; scroller = scroller.parentElement) {
    const style = getComputedStyle(scroller)
    if (/auto|scroll/.test(style.overflowY) && scroller.scrollHeight > scroller.clientHeight) {
      return scrollWithin(scroller, style, element)
    }
    if (scroller === stop) return
  }
}

function scrollWithin(scroller: HTMLElement, style: CSSStyleDeclaration, element: Element) {
  const { scrollTop, clientHeight, scrollHeight, clientTop, offsetHeight } = scroller
  const outer = scroller.getBoundingClientRect()
  const inner = element.getBoundingClientRect()
  // Inside a scaled popup the boxes are scaled, the scroll positions aren't.
  const isScaled = offsetHeight > 0 && outer.height > 0 && Math.abs(offsetHeight - outer.height) > 0.5
  const scale = isScaled ? offsetHeight / outer.height : 1
  const start = (inner.top - outer.top) * scale - clientTop + scrollTop
  const padding = (value: string) => parseFloat(value) || 0
  const offset = scrollOffsetToShow(
    scrollTop,
    clientHeight,
    start,
    inner.height * scale,
    padding(style.scrollPaddingTop),
    padding(style.scrollPaddingBottom),
  )
  const next = Math.min(offset, scrollHeight - clientHeight)
  if (next !== scrollTop) scroller.scrollTop = next
}
