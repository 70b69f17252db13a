/** Browsers take a swipe that starts so near the side of the window for a way back. */
const EDGE_PX = 24

/** Keeps such swipes with the page while the function says so. */
export function guardEdgeSwipes(document: Document, isGuarded: (target: EventTarget | null) => boolean): () => void {
  const onTouchStart = (event: TouchEvent) => {
    const x = event.touches[0]?.clientX
    const isAtEdge = x !== undefined && (x <= EDGE_PX || x >= innerWidth - EDGE_PX)
    if (isAtEdge && event.cancelable && isGuarded(event.target)) event.preventDefault()
  }
  document.addEventListener('touchstart', onTouchStart, { capture: true, passive: false })
  return () => document.removeEventListener('touchstart', onTouchStart, { capture: true })
}
