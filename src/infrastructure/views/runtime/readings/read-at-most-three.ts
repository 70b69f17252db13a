/** How many calls of one view may be under way. */
export const MOST_CALLS = 3

/** Reads the sources in their order while it may go on. True when all could be read. */
export async function readAtMostThree(
  sourceIds: readonly string[],
  read: (sourceId: string) => Promise<boolean>,
  mayGoOn: () => boolean,
): Promise<boolean> {
  const waiting = sourceIds.values()
  let isComplete = true
  const work = async () => {
    while (mayGoOn()) {
      const { value, done } = waiting.next()
      if (done) return
      if (!(await read(value))) isComplete = false
    }
  }
  await Promise.all(Array.from({ length: Math.min(MOST_CALLS, sourceIds.length) }, work))
  return isComplete && mayGoOn()
}
