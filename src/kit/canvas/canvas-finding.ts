import { isRtl } from '#kit/core/input/page.ts'
import type { CanvasDetails } from './canvas-viewport.ts'

/** Half way to the marker: the browser can scroll far in each direction. */
const HELD_PX = 100_000
const MARKER =
  'position:absolute;inset-inline-start:200000px;inset-block-start:200000px;width:1px;height:1px;visibility:hidden;pointer-events:none'

type Canvas = {
  readonly panBy: (dx: number, dy: number, details: CanvasDetails) => boolean
  readonly redraw: () => void
}

/**
 * Browsers scroll to what their search finds and to what gets the focus. The surface is held in the middle of a long way,
 * and each move away from there becomes a pan.
 */
export function createCanvasFinding({ panBy, redraw }: Canvas) {
  let bound: HTMLElement | undefined
  let offset = { left: 0, top: 0 }

  const setOffset = (left: number, top: number) => {
    if (left === offset.left && top === offset.top) return
    offset = { left, top }
    redraw()
  }
  const bind = (element: HTMLElement): (() => void) => {
    const marker = element.ownerDocument.createElement('div')
    const listening = new AbortController()
    const { signal } = listening
    let frame: number | undefined
    let isFocusing = false

    const hold = () => {
      if (marker.parentNode !== element) element.append(marker)
      element.scrollLeft = isRtl(element) ? -HELD_PX : HELD_PX
      element.scrollTop = HELD_PX
      setOffset(element.scrollLeft, element.scrollTop)
    }
    const holdSoon = () => {
      if (frame !== undefined) cancelAnimationFrame(frame)
      frame = requestAnimationFrame(hold)
    }
    const onScroll = (event: Event) => {
      if (event.target !== element) return
      const { scrollLeft, scrollTop } = element
      if (marker.parentNode !== element || (scrollLeft === 0 && scrollTop === 0)) return hold()
      const dx = scrollLeft - offset.left
      const dy = scrollTop - offset.top
      if (dx === 0 && dy === 0) return
      hold()
      panBy(-dx, -dy, { reason: isFocusing ? 'focus-in' : 'find-in-page', event })
      holdSoon()
    }
    const onFocus = () => {
      isFocusing = true
      requestAnimationFrame(() => {
        isFocusing = false
      })
    }

    marker.setAttribute('aria-hidden', 'true')
    marker.style.cssText = MARKER
    bound = element
    element.addEventListener('scroll', onScroll, { signal })
    element.addEventListener('focusin', onFocus, { signal })
    const sizes = new ResizeObserver(hold)
    sizes.observe(element)
    hold()
    return () => {
      listening.abort()
      sizes.disconnect()
      if (frame !== undefined) cancelAnimationFrame(frame)
      marker.remove()
      if (bound !== element) return
      bound = undefined
      element.scrollTo({ left: 0, top: 0, behavior: 'instant' })
      setOffset(0, 0)
    }
  }
  return { bind, offset: () => offset }
}
