/** Browsers take a swipe that starts so near the side of the window for a way back. */
const EDGE_PX = 24

/** Keeps such swipes with the page where they start in the host of a sheet or on its backdrop. */
export function guardEdgeSwipes(host: HTMLElement, backdrop: () => HTMLElement | null | undefined): () => void {
  const { ownerDocument: document } = host
  const onTouchStart = (event: TouchEvent) => {
    const x = event.touches[0]?.clientX
    const isAtEdge = x !== undefined && (x <= EDGE_PX || x >= innerWidth - EDGE_PX)
    if (!isAtEdge || !event.cancelable || !(event.target instanceof Node)) return
    if (host.contains(event.target) || backdrop()?.contains(event.target)) event.preventDefault()
  }
  document.addEventListener('touchstart', onTouchStart, { capture: true, passive: false })
  return () => document.removeEventListener('touchstart', onTouchStart, { capture: true })
}
