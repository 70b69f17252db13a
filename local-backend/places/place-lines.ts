import type { Message } from '#modules/message/data.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { members } from './members.ts'
import { newestIn, say } from './messages.ts'
import { channels, seenPlace, type Place } from './places.ts'
import { projects } from './projects.ts'

type Line = Partial<Message> & Pick<Message, 'kind' | 'text'>

/**
 * Writes into a place what somebody did there. What concerns a whole server stands in its first channel that everybody
 * reads.
 */
export function tellPlace(change: Change, userId: string, placeId: string, line: Line): Message | undefined {
  const { store, now } = change
  const place = placeFor(store, userId, placeId)
  const last = place && newestIn(store, place.id)
  // Messages lie in the order in which they were said, and the sample makes some that are older.
  return place && !(last && last.at > now) ? say(change, place, userId, line) : undefined
}

function placeFor(store: Store, userId: string, placeId: string): Place | undefined {
  const serverId = /^server:(.+)$/s.exec(placeId)?.[1]
  if (serverId === undefined) return seenPlace(store, userId, placeId.includes(':') ? placeId : `channel:${placeId}`)
  const [first] = [...channels(store, serverId).values()]
    .filter(({ id, kind, archived, private: isPrivate }) => {
      const isForAll = kind === 'text' && !archived && !isPrivate
      return isForAll && !projects(store).get(id)
    })
    .toSorted((one, other) => (one.order ?? Infinity) - (other.order ?? Infinity) || 0)
  return first && members(store, serverId).get(userId) ? { id: `channel:${first.id}`, channel: first } : undefined
}
