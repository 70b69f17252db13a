import type { Emoji } from '#modules/server/data.ts'
import type { Store } from '../server/store.ts'
import type { Place } from './places.ts'

/** A server's custom emoji. */
export const emojis = (store: Store, serverId: string) => store.table<Emoji>(`emojis ${serverId}`)

/** A standard emoji, or the `:name:` of one of the server's own, also a former one. */
export function isEmojiOf(store: Store, place: Place, text: string): boolean {
  if (/^\p{RGI_Emoji}$/v.test(text)) return true
  const name = /^:(\w+):$/.exec(text)?.[1]
  if (!name || 'chat' in place) return false
  return [...emojis(store, place.channel.serverId).values()].some(
    emoji => emoji.name === name || emoji.former?.includes(name),
  )
}
