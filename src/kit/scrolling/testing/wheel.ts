import { cdp } from 'vitest/browser'

/** Turns the mouse wheel over the middle of the element; the event is trusted. */
export async function turnWheel(element: Element, deltaY: number) {
  const { left, top, width, height } = element.getBoundingClientRect()
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth, innerHeight)
  const scale = frame.width / innerWidth
  const x = frame.x + (left + width / 2) * scale
  const y = frame.y + (top + height / 2) * scale
  await cdp().send('Input.dispatchMouseEvent', { type: 'mouseWheel', x, y, deltaX: 0, deltaY })
}

/** Once nothing has scrolled for some frames. */
export async function untilResting(scroller: Element) {
  let last = scroller.scrollTop
  for (let still = 0; still < 3; still++) {
    await new Promise(requestAnimationFrame)
    if (scroller.scrollTop !== last) still = -1
    last = scroller.scrollTop
  }
}
