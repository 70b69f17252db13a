let isLooking = false

/**
 * True while an agent opens something only to see what is in it, and while it closes it again. Pages then store nothing
 * and leave the browser's history as it is, so that nothing is different afterwards.
 */
export const isExploring = (): boolean => isLooking

/** Runs a change that will be taken back at once; nobody who watches the page is told of it. */
export function asExploration<T>(change: () => T): T {
  const outer = isLooking
  isLooking = true
  try {
    return change()
  } finally {
    isLooking = outer
  }
}
