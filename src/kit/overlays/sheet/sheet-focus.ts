import { closestComposed, deepActiveElement, isIOS, prefersReducedMotion } from '#kit/core/input/page.ts'

/** What stays free between the focused element and the edges. */
const MARGIN_PX = 16

export type SheetFocus = ReturnType<typeof watchSheetFocus>

/** Keeps what has the focus in a sheet in view, above the on-screen keyboard. */
export function watchSheetFocus(sheet: HTMLElement, isMoving: () => boolean) {
  const listening = new AbortController()
  const { signal } = listening
  let isDue = false
  const showFocused = () => scrollToFocused(sheet)
  const onFocusIn = () => {
    isDue = isMoving()
    if (!isDue) showFocused()
  }
  sheet.addEventListener('focusin', onFocusIn, { signal })
  if (isIOS()) {
    // Browsers there scroll the whole page to a field that is focused by a tap.
    const onTouchEnd = (event: TouchEvent) => {
      const { target } = event
      const isField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement
      if (!isField || !sheet.contains(target) || target.matches(':focus') || !event.cancelable || isMoving()) return
      event.preventDefault()
      target.focus({ preventScroll: true })
    }
    sheet.ownerDocument.addEventListener('touchend', onTouchEnd, { capture: true, passive: false, signal })
  }
  return {
    showFocused,
    /** The sheet has come to rest. */
    rested: () => {
      if (isDue) showFocused()
      isDue = false
    },
    stop: () => listening.abort(),
  }
}

function scrollToFocused(sheet: HTMLElement) {
  const focused = deepActiveElement(sheet.ownerDocument)
  if (!focused || focused === sheet || !sheet.contains(focused)) return
  const popup = closestComposed(focused, '[popover]')
  if (popup && sheet.contains(popup)) return
  const area = scrollerAround(focused, sheet)
  if (!area) return
  const { top, bottom } = area.getBoundingClientRect()
  const { offsetTop, height } = visualViewport ?? { offsetTop: 0, height: innerHeight }
  const end = Math.min(bottom, offsetTop + height)
  const box = focused.getBoundingClientRect()
  const below = box.bottom + MARGIN_PX - end
  const above = box.top - MARGIN_PX - top
  const distance = below > 0 ? below : Math.min(0, above)
  if (distance !== 0) area.scrollBy({ top: distance, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
}

function scrollerAround(element: Element, sheet: HTMLElement): Element | undefined {
  for (let outer = element.parentElement; outer && sheet.contains(outer); outer = outer.parentElement) {
    const isScrollable =
      outer.scrollHeight > outer.clientHeight && /auto|scroll/.test(getComputedStyle(outer).overflowY)
    if (isScrollable) return outer
  }
  return undefined
}
