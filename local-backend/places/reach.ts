import { accounts } from '../people/accounts.ts'
import { isBlocked } from '../people/blocks.ts'
import type { Store } from '../server/store.ts'
import { botsIn } from './bots.ts'
import { members } from './members.ts'
import { serversOf } from './places.ts'

/** Whether a person sees that somebody is there, who may keep it from people of public servers. */
export const seesPresence = (store: Store, userId: string, otherId: string): boolean =>
  userId === otherId ||
  serversOf(store, userId).some(
    ({ id, visibility }) =>
      members(store, id).get(otherId) && (visibility !== 'public' || accounts(store).get(otherId)?.dmPublic),
  )

/** Whether a person may begin a chat with somebody: both share a server, and neither blocks the other. */
export function canReach(store: Store, userId: string, otherId: string): boolean {
  if (userId === otherId) return true
  const other = accounts(store).get(otherId)
  if (!other || other.bannedAt || isBlocked(store, userId, otherId) || isBlocked(store, otherId, userId)) return false
  if (other.madeBy === userId) return true
  const shared = serversOf(store, userId).filter(({ id, placeId }) =>
    other.kind === 'bot'
      ? botsIn(store, placeId, userId).some(bot => bot.id === otherId)
      : members(store, id).get(otherId),
  )
  return shared.some(({ visibility }) => visibility !== 'public' || other.dmPublic)
}
