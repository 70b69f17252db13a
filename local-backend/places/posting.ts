import { isBlocked } from '../people/blocks.ts'
import { Refusal } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'
import { members } from './members.ts'
import { messagesIn } from './messages.ts'
import { moderates, setupChats, type Place } from './places.ts'

export function mayPost(store: Store, userId: string, place: Place, now: string): boolean {
  if ('channel' in place) {
    const timeout = members(store, place.channel.serverId).get(userId)?.timeoutUntil
    return !place.channel.archived && !(timeout && timeout > now)
  }
  if (setupChats(store).get(place.chat.id)) return false
  const [other, ...more] = place.chat.members.filter(({ id }) => id !== userId)
  return !other || more.length > 0 || !isBlocked(store, other.id, userId)
}

/** Between two messages of one person a channel may ask for a pause. Who moderates it needn't wait. */
export function checkSlowMode(store: Store, userId: string, place: Place, now: string) {
  if ('chat' in place || !place.channel.slowModeSeconds || moderates(store, userId, place)) return
  const said = [...messagesIn(store, place.id).values()]
  const last = said.findLast(({ message }) => message.author.id === userId)
  if (!last) return
  const wait = Math.ceil(place.channel.slowModeSeconds - (Date.parse(now) - Date.parse(last.message.at)) / 1000)
  if (wait <= 0) return
  throw new Refusal(429, 'RATE_LIMITED', `Slow down: send again in ${wait} ${wait === 1 ? 'second' : 'seconds'}`)
}
