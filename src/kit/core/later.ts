let hasPainted = false
const idle = new Set<() => void>()

/** Runs the function at once before the page's first paint, and when the browser is idle after it. */
export function afterFirstPaint(work: () => void) {
  if (typeof window === 'undefined') return
  hasPainted ||= performance.getEntriesByType('paint').length > 0
  if (!hasPainted) return work()
  if (idle.size === 0) whenIdle(runIdle)
  idle.add(work)
}

export function whenIdle(work: () => void) {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(work)
  else setTimeout(work)
}

function runIdle() {
  const works = [...idle]
  idle.clear()
  for (const work of works) work()
}

/** Runs the function in the task after the next frame; the result cancels it. */
export function afterNextFrame(work: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const frame = requestAnimationFrame(() => {
    timer = setTimeout(work)
  })
  return () => {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  }
}
