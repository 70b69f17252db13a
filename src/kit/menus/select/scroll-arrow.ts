const PX_PER_MS = 0.5
const FRAME_MS = 16

type Direction = -1 | 1

/** Scrolls the list while the pointer rests on the arrow, which is hidden at that end of the list. */
export function bindScrollArrow(
  arrow: HTMLElement,
  direction: Direction,
  getScroller: () => HTMLElement | undefined,
): () => void {
  const ending = new AbortController()
  // The arrow may come into the document before the list.
  const timer = setTimeout(() => {
    const scroller = getScroller()
    if (scroller) watch(arrow, direction, scroller, ending.signal)
  })
  return () => {
    clearTimeout(timer)
    ending.abort()
  }
}

function watch(arrow: HTMLElement, direction: Direction, scroller: HTMLElement, signal: AbortSignal) {
  let frame: number | undefined
  let last: number | undefined
  const stop = () => {
    if (frame !== undefined) cancelAnimationFrame(frame)
    frame = undefined
    last = undefined
  }
  const update = () => {
    const { scrollTop, scrollHeight, clientHeight } = scroller
    const left = direction < 0 ? scrollTop : scrollHeight - clientHeight - scrollTop
    const isAtEnd = left < 1
    // The arrow may stand in the list that is watched.
    if (isAtEnd !== arrow.hidden) arrow.hidden = isAtEnd
    if (isAtEnd) stop()
  }
  const scroll = (now: number) => {
    frame = requestAnimationFrame(scroll)
    scroller.scrollTop += direction * PX_PER_MS * (last === undefined ? FRAME_MS : now - last)
    last = now
    update()
  }
  const start = ({ pointerType }: PointerEvent) => {
    if (pointerType !== 'touch' && !arrow.hidden) frame ??= requestAnimationFrame(scroll)
  }

  const sizes = new ResizeObserver(update)
  const items = new MutationObserver(update)
  update()
  sizes.observe(scroller)
  items.observe(scroller, { childList: true, subtree: true, attributeFilter: ['hidden'] })
  scroller.addEventListener('scroll', update, { passive: true, signal })
  arrow.addEventListener('pointerenter', start, { signal })
  arrow.addEventListener('pointerleave', stop, { signal })
  signal.addEventListener('abort', () => {
    stop()
    sizes.disconnect()
    items.disconnect()
  })
}
