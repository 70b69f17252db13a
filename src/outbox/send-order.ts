/**
 * Which entries may be sent now, the oldest first in the queue: those that no earlier one stands before. Entries wait
 * for each other when they touch the same thing.
 */
export function freeEntries<Entry>(queue: readonly Entry[], thingsOf: (entry: Entry) => readonly string[]): Entry[] {
  const taken = new Set<string>()
  return queue.filter(entry => {
    const things = thingsOf(entry)
    const isFree = !things.some(thing => taken.has(thing))
    for (const thing of things) taken.add(thing)
    return isFree
  })
}
