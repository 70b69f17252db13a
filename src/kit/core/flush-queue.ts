const waiting = new Set<() => void>()
let scheduled = false

/** Runs the function at the end of the turn; one that is already waiting runs once. */
export function queueFlush(work: () => void) {
  waiting.add(work)
  schedule()
}

/** Runs what is waiting now, and what that adds. */
export function runFlush() {
  try {
    for (const work of waiting) {
      waiting.delete(work)
      work()
    }
  } finally {
    if (waiting.size > 0) schedule()
  }
}

function schedule() {
  if (scheduled) return
  scheduled = true
  queueMicrotask(() => {
    scheduled = false
    runFlush()
  })
}
