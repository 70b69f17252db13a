import type { Item } from '#modules/inbox/data.ts'
import { isBlocked } from '../people/blocks.ts'
import type { Store } from '../server/store.ts'
import { asks } from './asks.ts'
import { cards } from './cards.ts'
import { mentionTitle } from './inbox-mentions.ts'
import { itemsOf } from './inbox.ts'
import { messagesIn } from './messages.ts'
import { seesScope } from './scopes.ts'
import { workThreads } from './work-threads.ts'

/** What needs a person, and what did, as far as they see its place now. */
export const shownInbox = (store: Store, userId: string): Item[] =>
  itemsOf(store, userId).flatMap(item => shownInboxItem(store, item) ?? [])

/** An item in today's words; nothing when its place isn't seen any more, or nobody whom they hear names them there. */
export function shownInboxItem(store: Store, item: Item): Item | undefined {
  const { userId, placeId, thingId, kind } = item
  if (!seesScope(store, userId, placeId)) return undefined
  if (kind === 'mention') {
    const stored = messagesIn(store, placeId).get(thingId)
    if (!stored) return item
    const { message, mentions, removed } = stored
    const isHeard = !removed && mentions.includes(userId) && !isBlocked(store, userId, message.author.id)
    return isHeard ? { ...item, title: mentionTitle(message) } : undefined
  }
  return { ...item, title: titleOf(store, item) ?? item.title }
}

function titleOf(store: Store, { kind, placeId, thingId }: Item): string | undefined {
  if (kind === 'card') return cards(store, placeId).get(thingId)?.title
  if (kind === 'ask') {
    const ask = asks.rows(store).get(thingId)
    return ask?.title ?? ask?.request
  }
  return workThreads.rows(store).get(thingId)?.title
}
