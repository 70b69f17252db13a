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

let due: (() => void)[] = []

/** Runs the function in the next task. All that wait for it share one timer, which costs more than most of them do. */
export function inNextTask(work: () => void) {
  if (due.push(work) === 1) setTimeout(runDue)
}

function runDue() {
  const works = due.values()
  due = []
  try {
    for (const work of works) work()
  } finally {
    // A failure takes nobody else's turn.
    for (const work of works) inNextTask(work)
  }
}

let afterFrame = new Set<() => void>()

/** Runs the function in the task after the next frame; the result cancels it. All that wait for it share one frame. */
export function afterNextFrame(work: () => void): () => void {
  const batch = afterFrame
  const run = () => work() // the same function may wait twice
  if (batch.size === 0) requestAnimationFrame(leaveFrame)
  batch.add(run)
  return () => void batch.delete(run)
}

function leaveFrame() {
  const batch = afterFrame
  afterFrame = new Set()
  for (const run of batch) inNextTask(() => batch.has(run) && run())
}
