import { lastPress } from '#kit/core/input/modality.ts'

/** People press twice within this time. */
const TWICE_MS = 1000
/** px */
const SAME_SPOT = 12

/**
 * Swallows the second press of two, whose first one brought the element under the pointer: who presses "Hide call"
 * twice doesn't mean the "Leave call" that stands there now. To be used as a ref.
 */
export function ignoreSecondPress(element: HTMLElement | null) {
  if (!element) return undefined
  let press = lastPress()
  const onClick = (event: MouseEvent) => {
    const { detail, clientX: x, clientY: y, timeStamp: at } = event
    const isSecond = press && at - press.at < TWICE_MS && Math.hypot(x - press.x, y - press.y) < SAME_SPOT
    if (detail === 0 || !isSecond) return
    press = { x, y, at }
    event.preventDefault()
    event.stopPropagation()
  }
  element.addEventListener('click', onClick, { capture: true })
  return () => element.removeEventListener('click', onClick, { capture: true })
}
