const waiting = new Set<() => void>()
let scheduled = false

/** Runs the function at the end of the turn; one that is already waiting runs once. */
export function queueFlush(work: () => void) {
  waiting.add(work)
  schedule()
}

/**
 * Gives a function that queues an item for the end of the turn. It costs less than a function for each, and one that
 * fails leaves the others their turn too.
 */
export function createFlushQueue<T>(work: (item: T) => void): (item: T) => void {
  let items: T[] = []
  const run = () => {
    // Goes on to what is added meanwhile, and after a failure still holds the rest.
    const due = items.values()
    try {
      for (const item of due) work(item)
    } finally {
      items = [...due]
      if (items.length > 0) queueFlush(run)
    }
  }
  return item => {
    if (items.push(item) === 1) queueFlush(run)
  }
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
