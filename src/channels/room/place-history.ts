import type { Message } from '#modules/message/data.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { isUnavailable } from '#src/places/directory/server-load-state.ts'
import { createFollowers } from '#src/records/followers.ts'
import { repeatedRead } from '#src/records/repeated-read.ts'
import { sameJson } from '#src/records/same-json.ts'
import { valueStore } from '#src/lib/value-store.ts'
import type { View } from '#src/records/view.ts'
import { createAnsweredMessages } from './answered-messages.ts'
import {
  cursorBefore,
  type HistoryPage,
  keyOf,
  type LoadedRows,
  messageIn,
  NO_ROWS,
  timeOfRow,
  withMessage,
  withoutMessage,
  withPage,
  withUnknownStart,
} from './loaded-rows.ts'

/** How many rows are read at once while somebody scrolls, and on the way to a message far back. */
const SCROLL_ROWS = 100
export const JUMP_ROWS = 200
/** More news than this wait for the next page, which holds no more itself. */
const MAX_NEWS = 50

type Act = (message: Message) => Message

type Source = {
  readonly newest: Pick<View<HistoryPage>, 'subscribe' | 'getSnapshot' | 'isReading' | 'refresh'>
  readonly readBefore: (cursor: string, limit: number) => Promise<HistoryPage>
  readonly readMessage: (id: string) => Promise<Message>
}

/** Nothing while the first page is being read; null when the place is gone, or closed to this person. */
type HistoryState = LoadedRows | null | undefined

/** Messages as they are since a page was asked for, which is read again for them; null for removed ones. */
type News = Map<string, Message | null>

/** Lets a person who leaves a place before its newest page is read again find there what they have read. */
const newsSince = new WeakMap<HistoryPage, News>()

export type PlaceHistory = ReturnType<typeof createPlaceHistory>

/** The messages of one place, from the newest back as far as somebody has looked. */
export function createPlaceHistory({ newest, readBefore, readMessage }: Source) {
  const answered = createAnsweredMessages(readMessage)
  let page: HistoryPage | undefined
  let loaded: LoadedRows | undefined
  let heard: News = new Map()
  let isFlooded = false
  const arrived = valueStore<ReadonlySet<string>>(new Set())
  /** The time of the last row from before. A stream that is read again tells of them, too. */
  let openedAt: string | undefined
  let isClosed = false
  /** What the person is doing to messages. */
  const underWay = new Set<{ readonly id: string; readonly act: Act }>()
  let shown: HistoryState
  /** The older page that is being read. */
  let wanted: { readonly cursor: string; readonly limit: number } | undefined

  const takePage = () => {
    const { data, error } = newest.getSnapshot()
    isClosed = isUnavailable(error)
    if (data !== page) {
      // Those that came with the start pass for all there are until a page says that there are older ones.
      const isMore = page !== undefined && page.next === undefined && data?.next !== undefined
      const known = loaded && isMore ? withUnknownStart(loaded) : loaded
      page = data
      isFlooded = false
      heard = data ? newsAfter(data, newest.isReading() ? heard : new Map()) : new Map()
      loaded = data && withPage(known ?? NO_ROWS, data)
      openedAt ??= loaded && timeOfLast(loaded)
    }
    change()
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
    shown = isClosed ? null : next && withChanges(next)
    if (shown !== last) followers.tell()
  }
  /** Such a message isn't among the loaded ones: without the page, nobody knows what was said before it. */
  const isNews = ({ at }: Message) => !loaded || timeOfLast(loaded) < at
  const arrive = ({ id }: Message) => {
    if (!arrived.get().has(id)) arrived.set(new Set(arrived.get()).add(id))
  }
  const latest = (id: string) => heard.get(id) ?? (loaded && messageIn(loaded, id))
  const take = (message: Message) => {
    if (isAtWork(latest(message.id))) arrive(message) // it began before the place was opened
    answered.take(message.id, message)
    if (!loaded || (isNews(message) && !heard.has(message.id))) return
    heard.set(message.id, message)
    change(isNews(message) ? loaded : withMessage(loaded, message))
  }

  const read = async () => {
    const asked = wanted
    if (!asked) return
    repeats.asked()
    const older = await readBefore(asked.cursor, asked.limit).catch((error: unknown) => {
      if (wanted === asked && !repeats.tryLater(error)) wanted = undefined
    })
    if (!older || wanted !== asked) return
    repeats.answered()
    wanted = undefined
    const [before] = [...(loaded?.missing ?? [])].find(([, cursor]) => cursor === asked.cursor) ?? []
    if (loaded && before !== undefined) change(withPage(loaded, older, before))
  }
  const repeats = repeatedRead(() => void read())
  const followers = createFollowers(() => {
    const stop = newest.subscribe(takePage)
    takePage()
    return () => {
      stop()
      repeats.stop()
      wanted = undefined
    }
  })
  takePage()

  return {
    subscribe: (listener: () => void): Stop => followers.subscribe(listener),
    getSnapshot: () => shown,
    answered,
    /** Reads the newest page anew. */
    refresh: newest.refresh,

    /** Loads rows that are missing before one, or before all. One read at a time, however often somebody asks. */
    load(before = loaded?.rows.slice(0, 1).map(keyOf)[0], limit = SCROLL_ROWS) {
      const cursor = loaded && before !== undefined ? cursorBefore(loaded, before) : undefined
      if (wanted || !cursor) return // it comes with the newest page
      wanted = { cursor, limit }
      void read()
    },

    find: (messageId: string): Message | undefined => (shown ? messageIn(shown, messageId) : undefined),
    /** By id, what was said while the place is open, whatever of it is on show. */
    arrived,
    /** A new message. A stream that is followed for the first time begins with old ones, which aren't `live`. */
    hear(message: Message, live = false) {
      if (live && openedAt !== undefined && message.at > openedAt) arrive(message)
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

const timeOfLast = ({ rows }: LoadedRows): string => rows.slice(-1).map(timeOfRow)[0] ?? ''

/** A bot is still writing it. */
const isAtWork = (message: Message | null | undefined): boolean =>
  message?.kind === 'bot' && (message.data?.status === 'thinking' || message.data?.status === 'streaming')

/** What is known beyond a page: what was heard since, or before and isn't in it yet. */
function newsAfter(page: HistoryPage, heard: News): News {
  const known = newsSince.get(page)
  if (known) return known
  const ahead = new Map([...heard].filter(([id, message]) => isAhead(page, id, message)))
  newsSince.set(page, ahead)
  return ahead
}

/** Whether a page that was asked for earlier lacks what was heard of a message. */
function isAhead({ items }: HistoryPage, id: string, message: Message | null): boolean {
  const row = items.find(known => known.type === 'message' && known.message.id === id)
  if (row?.type === 'message') return !sameJson(row.message, message)
  const last = items.at(-1)
  return message !== null && (last === undefined || timeOfRow(last) < message.at)
}
