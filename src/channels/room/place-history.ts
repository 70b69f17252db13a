import { decorrelatedJitter, waitForRetry } from '#live/retry.ts'
import type { Message } from '#modules/message/data.ts'
import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { isUnavailable } from '#src/places/directory/server-load-state.ts'
import { sameJson } from '#src/records/same-json.ts'
import type { View } from '#src/records/view.ts'
import { createAnsweredMessages } from './answered-messages.ts'
import {
  type HistoryPage,
  isGap,
  type LoadedRows,
  messageIn,
  timeOfRow,
  withMessage,
  withNewestPage,
  withoutMessage,
  withOlderPage,
} from './loaded-rows.ts'

/** How many rows are read at once while somebody scrolls, and on the way to a message far back. */
const SCROLL_ROWS = 100
const JUMP_ROWS = 200
/** More news than this wait for the next page, which holds no more itself. */
const MAX_NEWS = 50
/** Who has just come reads nothing further up yet, and begins with what is new. */
const OPENING_MS = 10_000

type Act = (message: Message) => Message

type Source = {
  readonly newest: Pick<View<HistoryPage>, 'subscribe' | 'getSnapshot' | 'isReading'>
  readonly readBefore: (cursor: string, limit: number) => Promise<HistoryPage>
  readonly readMessage: (id: string) => Promise<Message>
}

/** Nothing while the first page is being read; null when the place is gone, or closed to this person. */
type HistoryState = LoadedRows | null | undefined

export type PlaceHistory = ReturnType<typeof createPlaceHistory>

/** The messages of one place, from the newest back as far as somebody has looked. */
export function createPlaceHistory({ newest, readBefore, readMessage }: Source) {
  const listeners = createListeners()
  const answered = createAnsweredMessages(readMessage)
  const openedAt = performance.now()
  let loaded: LoadedRows | undefined
  let page: HistoryPage | undefined
  /** Messages as they are since the newest page was asked for, which is read again for them; null for removed ones. */
  let heard = new Map<string, Message | null>()
  let isFlooded = false
  /** What the person is doing to messages. */
  const underWay = new Set<{ readonly id: string; readonly act: Act }>()
  let shown: LoadedRows | undefined
  let reading: Promise<void> | undefined
  let isBridging = false

  const getSnapshot = (): HistoryState => {
    const { data, error } = newest.getSnapshot()
    if (isUnavailable(error)) return null
    if (data === page) return shown
    page = data
    isFlooded = false
    const isStillAhead = newest.isReading() && data
    heard = new Map(isStillAhead ? [...heard].filter(([id, message]) => isAhead(data, id, message)) : [])
    if (loaded && data && performance.now() - openedAt > OPENING_MS && isGap(loaded, data)) {
      heard.clear()
      bridge(loaded, data)
    } else loaded = data && withNewestPage(loaded, data)
    shown = loaded && withChanges(loaded)
    return shown
  }
  const withChanges = (rows: LoadedRows): LoadedRows => {
    let next = rows
    for (const [id, message] of heard) next = message ? withMessage(next, message) : withoutMessage(next, id)
    for (const { id, act } of underWay) {
      const message = messageIn(next, id)
      if (message) next = withMessage(next, act(message))
    }
    return next
  }
  const change = (next = loaded) => {
    const last = shown
    loaded = next
    shown = next && withChanges(next)
    if (shown !== last) listeners.tell()
  }
  /** Such a message isn't among the loaded ones: without the page, nobody knows what was said before it. */
  const isNews = ({ at }: Message) => {
    const last = loaded?.rows.at(-1)
    return last === undefined || timeOfRow(last) < at
  }
  const latest = (id: string) => heard.get(id) ?? (loaded && messageIn(loaded, id))
  const take = (message: Message) => {
    answered.take(message.id, message)
    if (!loaded || (isNews(message) && !heard.has(message.id))) return
    heard.set(message.id, message)
    change(isNews(message) ? loaded : withMessage(loaded, message))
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
    answered,

    loadOlder,
    /** Loads until so many rows from before a time are there, or the first one. */
    async reach(at: number, older: number, signal: AbortSignal) {
      while (!signal.aborted && loaded && !isReached(loaded, at, older)) await loadOlder(signal, JUMP_ROWS)
    },

    find: (messageId: string): Message | undefined => shown && messageIn(shown, messageId),
    /** A new message. A stream that is followed for the first time begins with old ones. */
    hear(message: Message) {
      if (!loaded || isFlooded || !isNews(message)) return
      heard.set(message.id, message)
      isFlooded = heard.size > MAX_NEWS
      if (isFlooded) heard.clear()
      change()
    },
    /** A message as it is now. */
    take,
    /** The answer to a change of one's own. Others may have reacted and voted since. */
    takeAnswer(message: Message) {
      const known = latest(message.id)
      take(known ? { ...message, reactions: known.reactions, poll: known.poll } : message)
    },
    /** Shows what the person does to a message, whatever is heard of it meanwhile. Ends it with what it has led to. */
    show(id: string, act: Act): (outcome?: Act) => void {
      const own = { id, act }
      underWay.add(own)
      change()
      return outcome => {
        underWay.delete(own)
        const known = latest(id)
        if (outcome && known) take(outcome(known))
        else change()
      }
    },
    drop(messageId: string) {
      answered.take(messageId, null)
      heard.set(messageId, null)
      if (loaded) change(withoutMessage(loaded, messageId))
    },
  }
}

/** Whether a page that was asked for earlier lacks what was heard of a message. */
function isAhead({ items }: HistoryPage, id: string, message: Message | null): boolean {
  const row = items.find(known => known.type === 'message' && known.message.id === id)
  if (row?.type === 'message') return !sameJson(row.message, message)
  const last = items.at(-1)
  return message !== null && (last === undefined || timeOfRow(last) < message.at)
}

export const isReached = ({ rows, next }: LoadedRows, at: number, older: number): boolean =>
  next === undefined || countBefore(rows, at) >= older

/** How many rows are older than the time. */
export function countBefore(rows: LoadedRows['rows'], at: number): number {
  const index = rows.findIndex(row => Date.parse(timeOfRow(row)) >= at)
  return index === -1 ? rows.length : index
}
