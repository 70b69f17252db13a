/** Nothing tells when a wheel or a finger has stopped scrolling. */
const SCROLL_END_MS = 150

/** Calls the function once nothing has been noted for a while. One timer serves many notes. */
export function createScrollEnd(onEnd: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let notedAt = 0
  const check = () => {
    const left = notedAt + SCROLL_END_MS - performance.now()
    timer = left > 0 ? setTimeout(check, left) : undefined
    if (left <= 0) onEnd()
  }
  return {
    note: () => {
      notedAt = performance.now()
      timer ??= setTimeout(check, SCROLL_END_MS)
    },
    stop: () => {
      clearTimeout(timer)
      timer = undefined
    },
  }
}
