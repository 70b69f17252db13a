import { decorrelatedJitter, waitForRetry } from '#live/retry.ts'
import type { Message } from '#modules/message/data.ts'
import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { isUnavailable } from '#src/places/directory/server-load-state.ts'
import type { View } from '#src/records/view.ts'
import {
  type HistoryPage,
  isGap,
  type LoadedRows,
  timeOfRow,
  withMessage,
  withNewestPage,
  withoutMessage,
  withOlderPage,
} from './loaded-rows.ts'

/** How many rows are read at once while somebody scrolls, and on the way to a message far back. */
const SCROLL_ROWS = 100
const JUMP_ROWS = 200

type Source = {
  readonly newest: Pick<View<HistoryPage>, 'subscribe' | 'getSnapshot'>
  readonly readBefore: (cursor: string, limit: number) => Promise<HistoryPage>
}

/** Nothing while the first page is being read; null when the place is gone, or closed to this person. */
type HistoryState = LoadedRows | null | undefined

export type PlaceHistory = ReturnType<typeof createPlaceHistory>

/** The messages of one place, from the newest back as far as somebody has looked. */
export function createPlaceHistory({ newest, readBefore }: Source) {
  const listeners = createListeners()
  let loaded: LoadedRows | undefined
  let page: HistoryPage | undefined
  /** Just sent: they show before the newest page, which is read again for them, holds them. */
  let news: readonly Message[] = []
  let shown: LoadedRows | undefined
  let reading: Promise<void> | undefined
  let isBridging = false

  const getSnapshot = (): HistoryState => {
    const { data, error } = newest.getSnapshot()
    if (isUnavailable(error)) return null
    if (data === page) return shown
    page = data
    news = []
    if (loaded && data && isGap(loaded, data)) bridge(loaded, data)
    else loaded = data && withNewestPage(loaded, data)
    shown = loaded
    return shown
  }
  const change = (next: LoadedRows) => {
    const last = shown
    loaded = next
    shown = news.reduce(withMessage, next)
    if (shown !== last) listeners.tell()
  }

  /** After a long absence, reads what lies between: who was reading further up stays there. */
  const bridge = (before: LoadedRows, ahead: HistoryPage) => {
    if (isBridging || ahead.next === undefined) return
    isBridging = true
    void readBefore(ahead.next, JUMP_ROWS)
      .then(between => ({ items: [...between.items, ...ahead.items], next: between.next }))
      .catch(() => ahead)
      .then(joined => {
        isBridging = false
        const met = withNewestPage(before, joined)
        change(page ? withNewestPage(met, page) : met)
      })
  }

  const readOlder = async (limit: number) => {
    const cursor = loaded?.next
    if (cursor === undefined) return
    const older = await readBefore(cursor, limit)
    // A newer page may have begun the history anew meanwhile.
    if (loaded?.next === cursor) change(withOlderPage(loaded, older))
  }
  /** One read at a time, however often somebody asks. It is tried until it succeeds or nobody waits any more. */
  const loadOlder = async (signal: AbortSignal, limit = SCROLL_ROWS) => {
    const wanted = loaded?.next
    for (let delay = 0; !signal.aborted && loaded?.next === wanted; await waitForRetry(delay, signal)) {
      try {
        reading ??= readOlder(limit).finally(() => (reading = undefined))
        return await reading
      } catch {
        delay = decorrelatedJitter(delay)
      }
    }
  }

  return {
    subscribe: (listener: () => void): Stop => {
      const stops = [newest.subscribe(listener), listeners.add(listener)]
      return () => stops.forEach(stop => stop())
    },
    getSnapshot,

    loadOlder,
    /** Loads until so many rows from before a time are there, or the first one. */
    async reach(at: number, older: number, signal: AbortSignal) {
      while (!signal.aborted && loaded && !isReached(loaded, at, older)) await loadOlder(signal, JUMP_ROWS)
    },

    find(messageId: string): Message | undefined {
      const row = shown?.rows.findLast(known => known.type === 'message' && known.message.id === messageId)
      return row?.type === 'message' ? row.message : undefined
    },
    /** A new message. It isn't kept: without the page, nobody knows what was said before it. */
    hear(message: Message) {
      if (!loaded || loaded.rows.some(row => row.type === 'message' && row.message.id === message.id)) return
      news = [...news, message]
      change(loaded)
    },
    take(message: Message) {
      const isNews = news.some(({ id }) => id === message.id)
      news = news.map(known => (known.id === message.id ? message : known))
      if (loaded) change(isNews ? loaded : withMessage(loaded, message))
    },
    drop(messageId: string) {
      news = news.filter(({ id }) => id !== messageId)
      if (loaded) change(withoutMessage(loaded, messageId))
    },
  }
}

export const isReached = ({ rows, next }: LoadedRows, at: number, older: number): boolean =>
  next === undefined || countBefore(rows, at) >= older

/** How many rows are older than the time. */
export function countBefore(rows: LoadedRows['rows'], at: number): number {
  const index = rows.findIndex(row => Date.parse(timeOfRow(row)) >= at)
  return index === -1 ? rows.length : index
}
