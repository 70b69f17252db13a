import { randomId } from '#core/random-id.ts'
import type { ClearHistory } from './clear-history.ts'
import type { ClearEpoch } from './database.ts'
import type { ClearMessage } from './window-messages.ts'

/** How long a clear that another window announced may hold up reads and writes here. */
const ANNOUNCED_CLEAR_MS = 5000
const REMEMBERED_CLEARS = 200

export type Clears = ReturnType<typeof createClears>

/** Runs clears and hears of those of other windows; reads and writes wait for both. */
export function createClears(history: ClearHistory, post: (message: ClearMessage) => void) {
  let closed = false
  let running = 0
  /** Clears that other windows haven't ended yet, with the timers that give up on them. */
  const announced = new Map<string, ReturnType<typeof setTimeout>>()
  /** Announced clears for which this window was wiped. */
  const handled = new Set<string>()
  let waiting: (() => void)[] = []

  const inProgress = () => !closed && (running > 0 || announced.size > 0)

  return {
    inProgress,
    over: (): Promise<void> => (inProgress() ? new Promise(resolve => void waiting.push(resolve)) : Promise.resolve()),

    /** Clears in every window; `empty` clears the database, if there is one. */
    async run(empty: () => Promise<ClearEpoch | undefined>) {
      if (closed) return
      const clearId = randomId()
      const sentAt = Date.now()
      const epoch = history.epoch()
      let clearAt: number | undefined
      running++
      history.noteClear(sentAt)
      history.wipe()
      post({ kind: 'clearing', clearId, targetEpoch: epoch === undefined ? undefined : epoch + 1, sentAt })
      try {
        const emptied = await empty()
        if (emptied) history.noteEpoch(emptied.epoch)
        clearAt = emptied?.at ?? sentAt
        history.noteClear(clearAt)
      } finally {
        running--
        history.dropWorkUnderWay()
        release()
        post({ kind: 'clear', clearId, dbEpoch: history.epoch(), clearAt, failed: clearAt === undefined })
      }
      // What begins after this must not carry the time of the clear.
      while (!closed && Date.now() === clearAt) await new Promise(resolve => setTimeout(resolve, 1))
    },

    receive(message: ClearMessage, sender: string) {
      const key = `${sender}:${message.clearId}`
      if (message.kind === 'clear') return end(key, message)
      if (isKnown(message)) return
      history.noteClear(message.sentAt)
      if (!announced.has(key)) announced.set(key, setTimeout(giveUp, ANNOUNCED_CLEAR_MS, key))
      if (handled.has(key)) return
      handled.add(key)
      const [oldest = key] = handled
      if (handled.size > REMEMBERED_CLEARS) handled.delete(oldest)
      history.wipe()
    },

    close() {
      closed = true
      for (const timer of announced.values()) clearTimeout(timer)
      announced.clear()
      release()
    },
  }

  function release() {
    if (inProgress()) return
    const released = waiting
    waiting = []
    for (const go of released) go()
  }

  /** A write may have found the clear in the database before its message came. */
  function isKnown({ targetEpoch, sentAt }: ClearMessage & { kind: 'clearing' }) {
    const epoch = history.epoch() ?? 0
    return targetEpoch === undefined ? epoch > 0 && sentAt <= history.lastClearAt() : targetEpoch <= epoch
  }

  function end(key: string, { dbEpoch, clearAt, failed }: ClearMessage & { kind: 'clear' }) {
    clearTimeout(announced.get(key))
    announced.delete(key)
    const isNews = dbEpoch === undefined || dbEpoch > (history.epoch() ?? 0)
    if (dbEpoch !== undefined) history.noteEpoch(dbEpoch)
    if (clearAt !== undefined) history.noteClear(clearAt)
    if (!handled.delete(key)) {
      if (failed || isNews) history.wipe()
    } else if (failed) history.dropWorkUnderWay()
    release()
  }

  function giveUp(key: string) {
    announced.delete(key)
    history.dropWorkUnderWay()
    release()
  }
}
