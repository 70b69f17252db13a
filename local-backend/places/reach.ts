import { accounts } from '../people/accounts.ts'
import { isBlocked } from '../people/blocks.ts'
import type { Store } from '../server/store.ts'
import { botsIn } from './bots.ts'
import { members } from './members.ts'
import { serversOf } from './places.ts'

/** Whether a person sees that somebody is there, who may keep it from those with whom they share only public servers. */
export function seesPresence(store: Store, userId: string, otherId: string): boolean {
  if (userId === otherId || accounts(store).get(otherId)?.dmPublic) return true
  const shared = serversOf(store, userId).filter(({ id }) => members(store, id).get(otherId))
  return shared.length === 0 || shared.some(({ visibility }) => visibility !== 'public')
}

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
