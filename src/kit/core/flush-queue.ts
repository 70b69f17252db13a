const waiting = new Set<() => void>()
let scheduled = false

/** Runs the function at the end of the turn; one that is already waiting runs once. */
export function queueFlush(work: () => void) {
  waiting.add(work)
  schedule()
}

/** Gives a function that queues an item: the work is done for each at the end of the turn, once. */
export function createFlushQueue<T>(work: (item: T) => void): (item: T) => void {
  const items = new Set<T>()
  const run = () => drain(items, work, () => queueFlush(run))
  return item => {
    if (items.add(item).size === 1) queueFlush(run)
  }
}

/** Runs what is waiting now, and what that adds. */
export const runFlush = () => drain(waiting, work => work(), schedule)

/** After a failure, the items behind it are left to another run. */
function drain<T>(items: Set<T>, work: (item: T) => void, runAgain: () => void) {
  try {
    for (const item of items) {
      items.delete(item)
      work(item)
    }
  } finally {
    if (items.size > 0) runAgain()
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
