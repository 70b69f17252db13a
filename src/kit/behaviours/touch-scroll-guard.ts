import { injectStyles } from '#kit/core/parts/inject-styles.ts'

/** A finger that moves less than this still taps. */
const TAP_PX = 8
const GUARD = 'data-scroll-guard'
const STYLE = `@layer ui-sdk { [${GUARD}], [${GUARD}] * { overscroll-behavior: contain } }`

type Gesture = {
  readonly x: number
  readonly y: number
  /** Who may handle its moves: the browser (a pinch), an element that scrolls, or nobody. */
  readonly owner: 'browser' | 'element' | 'page'
  hasMoved: boolean
  isPrevented: boolean
}

/** Keeps fingers from scrolling the page under the element on iOS, where hidden overflow doesn't. */
export function scrollGuard(element: HTMLElement): () => void {
  const { ownerDocument: document } = element
  let gesture: Gesture | undefined
  const isOwn = !element.hasAttribute(GUARD)

  const onStart = (event: TouchEvent) => {
    const touch = event.touches[0]
    if (touch)
      gesture = { x: touch.clientX, y: touch.clientY, owner: ownerOf(event), hasMoved: false, isPrevented: false }
  }
  const onMove = (event: TouchEvent) => {
    const touch = event.touches[0]
    if (!gesture) return
    gesture.hasMoved ||= !touch || Math.hypot(touch.clientX - gesture.x, touch.clientY - gesture.y) > TAP_PX
    if (gesture.owner !== 'page' || !event.cancelable) return
    event.preventDefault()
    gesture.isPrevented = true
  }
  const onEnd = (event: TouchEvent) => {
    // The browser makes no click of a touch whose move was prevented.
    const isLostTap = gesture?.isPrevented && !gesture.hasMoved && event.cancelable && !event.defaultPrevented
    if (!isLostTap || !(event.target instanceof Element)) return
    event.preventDefault()
    event.target.closest<HTMLElement>('input, textarea, select, [contenteditable]')?.focus()
    click(event.target)
  }

  injectStyles(document, 'ui-sdk-scroll-guard', STYLE)
  if (isOwn) element.setAttribute(GUARD, '')
  document.addEventListener('touchstart', onStart, { capture: true, passive: true })
  document.addEventListener('touchmove', onMove, { passive: false })
  document.addEventListener('touchend', onEnd, { passive: false })
  return () => {
    if (isOwn) element.removeAttribute(GUARD)
    document.removeEventListener('touchstart', onStart, { capture: true })
    document.removeEventListener('touchmove', onMove)
    document.removeEventListener('touchend', onEnd)
  }
}

function ownerOf({ touches, target }: TouchEvent): Gesture['owner'] {
  if (touches.length > 1 || (visualViewport?.scale ?? 1) > 1) return 'browser'
  const isOnRange = target instanceof Element && target.matches('input[type="range"]')
  return isOnRange || getSelection()?.type === 'Range' || isInsideScroller(target) ? 'element' : 'page'
}

function isInsideScroller(target: EventTarget | null): boolean {
  for (
    let node = target instanceof Element ? target : null;
    node && node !== document.body;
    node = node.parentElement
  ) {
    const { overflowX, overflowY } = getComputedStyle(node)
    if (/auto|scroll/.test(overflowY) && node.scrollHeight > node.clientHeight) return true
    if (/auto|scroll/.test(overflowX) && node.scrollWidth > node.clientWidth) return true
  }
  return false
}

function click(target: Element) {
  if (target instanceof HTMLElement) target.click()
  else target.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, composed: true }))
}
