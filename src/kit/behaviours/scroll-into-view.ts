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
export const scrollIntoViewWithin = (element: Element, stop?: Element) =>
  scrollToBox(element.parentElement, () => element.getBoundingClientRect(), stop)

/** The same for a box of the viewport; the search for a scrolling element begins with the one given. */
export function scrollToBox(inside: HTMLElement | null, measure: () => Box | undefined, stop?: Element) {
  for (let scroller = inside; scroller; scroller = scroller.parentElement) {
    const style = getComputedStyle(scroller)
    if (/auto|scroll/.test(style.overflowY) && scroller.scrollHeight > scroller.clientHeight) {
      const box = measure()
      return box && scrollWithin(scroller, style, box)
    }
    if (scroller === stop) return
  }
}

type Box = { readonly y: number; readonly height: number }

function scrollWithin(scroller: HTMLElement, style: CSSStyleDeclaration, inner: Box) {
  const { scrollTop, clientHeight, scrollHeight, clientTop, offsetHeight } = scroller
  const outer = scroller.getBoundingClientRect()
  // Inside a scaled popup the boxes are scaled, the scroll positions aren't.
  const isScaled = offsetHeight > 0 && outer.height > 0 && Math.abs(offsetHeight - outer.height) > 0.5
  const scale = isScaled ? offsetHeight / outer.height : 1
  const start = (inner.y - outer.y) * scale - clientTop + scrollTop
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
