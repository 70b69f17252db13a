export type EdgeScrollerOptions = {
  /** How wide the zone at an edge is, in pixels. */
  readonly edge?: number
  /** Pixels a frame at the edge itself. */
  readonly speed?: number
  /** What lies under the pointer but must be looked through, such as the dragged element. */
  readonly ignore?: () => Element | null | undefined
  readonly onScroll?: () => void
}

/** Scrolls what lies under the pointer while a drag is near its edges. */
export function createEdgeScroller({ edge = 48, speed = 18, ignore, onScroll }: EdgeScrollerOptions = {}) {
  let point: { readonly x: number; readonly y: number } | undefined
  let frame: number | undefined

  const stepIn = (position: number, start: number, end: number): number => {
    const zone = Math.min(edge, (end - start) / 3)
    if (position < start + zone) return -speed * Math.min(1, (start + zone - position) / zone)
    if (position > end - zone) return speed * Math.min(1, (position - (end - zone)) / zone)
    return 0
  }
  const scroll = () => {
    frame = undefined
    if (!point) return
    const { x, y } = point
    let isDoneX = false
    let isDoneY = false
    const ignored = ignore?.()
    const under = document.elementsFromPoint(x, y).find(element => !ignored?.contains(element)) ?? null
    for (let element = under; element && !(isDoneX && isDoneY); element = element.parentElement) {
      const scrolls = scrollingAxes(element)
      if (!scrolls.x && !scrolls.y) continue
      const { left, right, top, bottom } = element.getBoundingClientRect()
      if (scrolls.x && !isDoneX) isDoneX = scrollBy(element, { left: stepIn(x, left, right) })
      if (scrolls.y && !isDoneY) isDoneY = scrollBy(element, { top: stepIn(y, top, bottom) })
    }
    const root = document.scrollingElement
    if (root && !isDoneY) isDoneY = scrollBy(root, { top: stepIn(y, 0, innerHeight) })
    if (!isDoneX && !isDoneY) return
    onScroll?.()
    request()
  }
  const request = () => {
    if (point) frame ??= requestAnimationFrame(scroll)
  }

  return {
    update: (x: number, y: number) => {
      point = { x, y }
      request()
    },
    stop: () => {
      point = undefined
      if (frame !== undefined) cancelAnimationFrame(frame)
      frame = undefined
    },
  }
}

const SCROLLING = new Set(['auto', 'scroll', 'overlay'])

function scrollingAxes(element: Element) {
  const hasWidth = element.scrollWidth > element.clientWidth
  const hasHeight = element.scrollHeight > element.clientHeight
  if (!hasWidth && !hasHeight) return { x: false, y: false }
  const { overflowX, overflowY } = getComputedStyle(element)
  return { x: hasWidth && SCROLLING.has(overflowX), y: hasHeight && SCROLLING.has(overflowY) }
}

/** Whether the element really moved. */
function scrollBy(element: Element, step: { readonly left?: number; readonly top?: number }): boolean {
  if (!step.left && !step.top) return false
  const { scrollLeft, scrollTop } = element
  element.scrollBy({ ...step, behavior: 'instant' })
  return element.scrollLeft !== scrollLeft || element.scrollTop !== scrollTop
}
