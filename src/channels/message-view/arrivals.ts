import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { rowKeyOf } from './row-rules.ts'

type Keys = ReadonlySet<string>

/** What came while a place was open, by row key. It moves in; the rest is just there. */
export type Arrivals = {
  readonly place: string | undefined
  readonly messages: readonly RowMessage[]
  readonly seen: Keys
  /** The time of the newest message that was stored. */
  readonly newestAt: number
  readonly previewed: Keys
  readonly threaded: Keys
  readonly arrived: Keys
  readonly previewsArrived: Keys
  readonly threadsArrived: Keys
  /** Mentions of the viewer that they haven't seen yet, by message id. */
  readonly mentions: Keys
}

const NONE: Keys = new Set()

/** Where a place begins: nothing has arrived. */
export function firstArrivals(
  place: string | undefined,
  messages: readonly RowMessage[],
  unreadFrom?: number,
): Arrivals {
  const keysOf = (wanted: (message: RowMessage) => unknown) => new Set(messages.filter(wanted).map(rowKeyOf))
  const isUnseen = ({ mentionsMe, at }: RowMessage) => mentionsMe && unreadFrom !== undefined && at >= unreadFrom
  return {
    place,
    messages,
    seen: keysOf(() => true),
    newestAt: newestStored(messages, 0),
    previewed: keysOf(hasPreviews),
    threaded: keysOf(({ thread }) => thread),
    arrived: NONE,
    previewsArrived: NONE,
    threadsArrived: NONE,
    mentions: new Set(messages.filter(isUnseen).map(({ id }) => id)),
  }
}

/** Older messages that somebody scrolled to never arrive, but what the person writes always does. */
export function nextArrivals(before: Arrivals, messages: readonly RowMessage[]): Arrivals {
  if (before.messages === messages) return before
  const next = { ...before, messages }
  const add = (
    name: 'seen' | 'previewed' | 'threaded' | 'arrived' | 'previewsArrived' | 'threadsArrived' | 'mentions',
  ) => {
    // Copied once, so that rows are drawn again only where something is new.
    if (next[name] === before[name]) next[name] = new Set(before[name])
    return next[name] as Set<string>
  }
  for (const message of messages) {
    const key = rowKeyOf(message)
    const isKnown = before.seen.has(key)
    const hasArrived = !isKnown && (message.at > before.newestAt || message.outgoing !== undefined)
    if (!isKnown) add('seen').add(key)
    if (hasArrived) add('arrived').add(key)
    if (hasArrived && message.mentionsMe) add('mentions').add(message.id)
    if (hasPreviews(message) && !before.previewed.has(key)) {
      add('previewed').add(key)
      if (isKnown || hasArrived) add('previewsArrived').add(key)
    }
    if (message.thread && !before.threaded.has(key)) {
      add('threaded').add(key)
      if (isKnown || hasArrived) add('threadsArrived').add(key)
    }
  }
  next.newestAt = newestStored(messages, before.newestAt)
  return next
}

export const withoutMention = (arrivals: Arrivals, id: string): Arrivals =>
  arrivals.mentions.has(id)
    ? { ...arrivals, mentions: new Set([...arrivals.mentions].filter(other => other !== id)) }
    : arrivals

const hasPreviews = ({ embeds }: RowMessage) => Boolean(embeds?.length)
const newestStored = (messages: readonly RowMessage[], atLeast: number) =>
  messages.reduce((newest, { at, outgoing }) => (outgoing ? newest : Math.max(newest, at)), atLeast)
