import { isRtl } from '#kit/core/input/page.ts'
import { type Axis, type AxisMetrics, NO_METRICS } from './axis-geometry.ts'

/** The scrolling element, read and moved in reading direction. */
export function createScrollViewport() {
  let element: HTMLElement | undefined
  let rtl = false
  const metrics: { x: AxisMetrics; y: AxisMetrics } = { x: NO_METRICS, y: NO_METRICS }
  const readDirection = () => {
    rtl = element !== undefined && isRtl(element)
  }
  return {
    element: () => element,
    set: (next: HTMLElement | undefined) => {
      element = next
    },
    isRtl: () => rtl,
    readDirection,
    /** As last measured. */
    metrics: (axis: Axis) => metrics[axis],
    measure: () => {
      if (!element) return
      const { scrollLeft, clientWidth, scrollWidth, scrollTop, clientHeight, scrollHeight } = element
      if (scrollLeft !== 0 && scrollLeft < 0 !== rtl) readDirection()
      metrics.x = { position: rtl ? -scrollLeft : scrollLeft, client: clientWidth, scroll: scrollWidth }
      metrics.y = { position: scrollTop, client: clientHeight, scroll: scrollHeight }
    },
    scroll: (axis: Axis, position: number, behavior: ScrollBehavior = 'instant') =>
      element?.scrollTo(axis === 'y' ? { top: position, behavior } : { left: rtl ? -position : position, behavior }),
  }
}
export type ScrollViewport = ReturnType<typeof createScrollViewport>
