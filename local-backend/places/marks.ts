import { readState } from '#modules/read-state/contract.ts'
import type { Message } from '#modules/message/data.ts'
import type { Mark } from '#modules/read-state/data.ts'
import type { Change } from '../server/change.ts'
import { timeAfter } from '../server/fields.ts'
import type { Store } from '../server/store.ts'
import { findAwaited } from '../server/streams.ts'
import { settleMentions } from './inbox-mentions.ts'
import { itemsOf, settleItem } from './inbox.ts'
import { members } from './members.ts'
import { bareId, homes, peopleIn, type Place } from './places.ts'

/** How far a person has read each place. */
const marks = (store: Store, userId: string) => store.table<Mark>(`marks ${userId}`)

/** Whoever comes back to a server begins anew, as other newcomers do. */
export function forgetMarks(change: Change, serverId: string, userId: string) {
  const { store, now: at } = change
  const isThere = (placeId: string) => homes(store).get(bareId(placeId)) === serverId
  const table = marks(store, userId)
  for (const [placeId] of table.entries()) if (isThere(placeId)) table.remove(placeId)
  // What named them counts as read once they are back: nothing else would take it off their list.
  for (const { kind, state, placeId, key } of itemsOf(store, userId)) {
    if (kind === 'mention' && state === 'open' && isThere(placeId)) settleItem(change, { userId, key, at })
  }
}

/** What was said before somebody came counts as read. */
export function markOf(store: Store, userId: string, place: Place): Mark {
  const known = marks(store, userId).get(place.id)
  if (known) return known
  const since = 'chat' in place ? place.chat.createdAt : members(store, place.channel.serverId).get(userId)?.joinedAt
  return { userId, placeId: place.id, readThrough: since ?? new Date(0).toISOString() }
}

/** Marks a place read up to a time. A mark only moves forward here. */
export function markRead(change: Change, userId: string, place: Place, readThrough: string): Mark {
  const { store, publish } = change
  const known = markOf(store, userId, place)
  if (readThrough <= known.readThrough) return known
  const mark = { ...known, readThrough }
  marks(store, userId).put(place.id, mark)
  publish(readState, 'read', mark)
  settleMentions(change, userId, place.id, readThrough)
  return mark
}

/**
 * Tells a person's windows that there is something new: unread counts and notifications move only when something comes
 * over their own stream. Who is away needs one such news of a place, however much is said there.
 */
export function tellNews({ store, publish }: Change, userId: string, place: Place) {
  const mark = markOf(store, userId, place)
  const told = findAwaited(store, `members:${userId}:reads`, ({ placeId }) => placeId === place.id)
  if (told?.event === 'unread' && told.payload.readThrough === mark.readThrough) return
  publish(readState, 'unread', mark)
}

/** A message was edited, taken away or brought back: whoever hasn't read it counts again, and forgets the old words. */
export function tellUnread(change: Change, place: Place, { author, at }: Message) {
  for (const reader of peopleIn(change.store, place)) {
    if (reader !== author.id && markOf(change.store, reader, place).readThrough < at) tellNews(change, reader, place)
  }
}

/** Marks a place unread from a time on. */
export function markUnread({ store, publish }: Change, userId: string, place: Place, from: string): Mark {
  const mark = { userId, placeId: place.id, readThrough: timeAfter(from, -1) }
  marks(store, userId).put(place.id, mark)
  publish(readState, 'unread', mark)
  return mark
}
