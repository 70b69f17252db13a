import type { ClearEpoch } from './database.ts'
import type { Written } from './window-messages.ts'

export type ClearHistory = ReturnType<typeof createClearHistory>
/** When a read or write began, and what this window knew of clears by then. */
export type Start = { readonly at: number; readonly generation: number; readonly epoch: number }

/**
 * What one window knows of the clears that ran in any window. `forget` empties the window's memory: of what is older
 * than the time given, or of everything.
 */
export function createClearHistory(forget: (clearedAt?: number) => void) {
  const madeAt = Date.now()
  /** Raised whenever work under way must come to nothing. */
  let generation = 0
  /** How often the database was cleared, as far as known; a window learns it with its first write. */
  let epoch: number | undefined
  let lastClear = 0

  const lastClearAt = () => {
    // A clear ahead of the clock was before the clock was set back: long ago.
    if (lastClear > Date.now()) lastClear = 0
    return lastClear
  }
  const noteClear = (at: number) => {
    lastClear = Math.max(lastClearAt(), Math.min(at, Date.now()))
  }
  const noteEpoch = (known: number) => {
    epoch = Math.max(epoch ?? 0, known)
  }
  const dropWorkUnderWay = () => {
    generation++
  }
  const wipe = () => {
    dropWorkUnderWay()
    forget()
  }

  return {
    begin: (): Start => ({ at: Date.now(), generation, epoch: epoch ?? 0 }),
    generation: () => generation,
    epoch: () => epoch,
    lastClearAt,
    noteClear,
    noteEpoch,
    dropWorkUnderWay,
    wipe,

    /** Whether a write may go on, given the epoch that its own transaction found in the database. */
    admits(start: Start, stored: ClearEpoch): boolean {
      const isNews = stored.epoch > (epoch ?? 0)
      const isOlderThanWindow = epoch === undefined && (stored.at < madeAt || stored.at > Date.now())
      noteEpoch(stored.epoch)
      if (isNews && isOlderThanWindow) return true

      if (isNews) noteClear(stored.at)
      const isStale = stored.epoch > start.epoch && lastClearAt() >= start.at
      if (isNews && isStale) wipe()
      else if (isNews) forget(lastClearAt())
      return !isStale
    },

    /** Whether another window's change is from after the last clear. */
    accepts: ({ dbEpoch = Infinity, sentAt = Infinity }: Written) => dbEpoch >= (epoch ?? 0) && sentAt > lastClearAt(),
  }
}
