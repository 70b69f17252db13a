import type { Entry } from '#modules/read-state/data.ts'
import { blocks } from '../people/blocks.ts'
import { notifyLevel } from '../people/notify-prefs.ts'
import type { Store } from '../server/store.ts'
import { markOf } from './marks.ts'
import { isUnfinished, messagesIn, saidAt, type StoredMessage } from './messages.ts'
import { parentOf, type Place } from './places.ts'

/** The count stops here: it means as many or more. */
const MAX_UNREAD = 100

export type Unread = {
  readonly entry: Entry
  readonly muted: boolean
  /** The newest message to be told of, and the newest that names the person. */
  readonly latest?: StoredMessage | undefined
  readonly latestMention?: StoredMessage | undefined
}

/** What others said in a place since a person last read it; nothing when that is nothing. */
export function unreadIn(store: Store, userId: string, place: Place): Unread | undefined {
  const { readThrough } = markOf(store, userId, place)
  const all = [...messagesIn(store, place.id).values()]
  let from = all.length
  while (from > 0 && (all[from - 1]?.message.at ?? '') > readThrough) from--
  const unread = all.slice(from).filter(({ message, removed }) => {
    const spoken = message.kind === 'text' || (message.kind === 'bot' && !isUnfinished(message))
    return spoken && !removed && message.author.id !== userId
  })
  const latest = unread.at(-1)?.message
  if (!latest || !concerns(store, userId, place, all)) return undefined

  // What somebody whom the person blocks says is there to be read, and notifies nobody.
  const blocked = blocks(store, userId)
  const heard = unread
    .filter(({ message }) => !blocked.get(message.author.id))
    .sort((one, other) => (saidAt(one) < saidAt(other) ? -1 : 1))
  const mentions = heard.filter(({ mentions: named }) => named.includes(userId))
  const { level, muted } = notifyOf(store, userId, place)
  const count = Math.min(unread.length, MAX_UNREAD)
  const parentId = parentOf(place)
  const entry = { placeId: place.id, unread: count, mentions: mentions.length, latestAt: latest.at, level, parentId }
  return { entry, muted, latest: heard.at(-1), latestMention: mentions.at(-1) }
}

/** A thread is news only for who began it or wrote what it is about, and for who spoke or was named in it. */
function concerns(store: Store, userId: string, place: Place, all: readonly StoredMessage[]): boolean {
  if (!('thread' in place && place.thread)) return true
  const { createdBy, parentId, messageId } = place.thread
  const starter = messagesIn(store, `channel:${parentId}`).get(messageId)
  return (
    [createdBy, starter?.message.author.id].includes(userId) ||
    all.some(({ message, mentions }) => message.author.id === userId || mentions.includes(userId))
  )
}

/** A channel without a choice of its own notifies as its server does. */
export function notifyOf(store: Store, userId: string, place: Place) {
  if ('chat' in place) return notifyLevel(store, userId, [place.chat.id])
  const { channel, thread } = place
  return notifyLevel(store, userId, [...(thread ? [thread.id] : []), channel.id, channel.serverId])
}
