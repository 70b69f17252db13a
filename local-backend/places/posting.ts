import { Refusal } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'
import { messagesIn } from './messages.ts'
import { moderates, type Place } from './places.ts'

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
