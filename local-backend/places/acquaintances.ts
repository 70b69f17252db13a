import { account as contract } from '#modules/account/contract.ts'
import type { Account } from '#modules/account/data.ts'
import { putAccount } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import { members } from './members.ts'
import { directChats, seenPlace, servers } from './places.ts'

type AccountEvent = 'upserted' | 'profileUpdated' | 'claimed' | 'verified' | 'banUpdated'

/** Stores an account as it is now, and tells its person's windows and all who see that person. */
export function saveAccount(change: Change, account: Account, event: AccountEvent): Account {
  const saved = putAccount(change, { ...account, updatedAt: change.now })
  change.publish(contract, event, saved)
  tellAcquaintances(change, saved.id)
  return saved
}

/** Tells everybody who shares a server or a chat with a person or a bot that these are shown otherwise now. */
export function tellAcquaintances({ store, tell }: Change, id: string) {
  const inServers = [...servers(store).values()]
    .filter(server => members(store, server.id).get(id))
    .flatMap(server => [...members(store, server.id).values()].map(({ memberId, kind }) => ({ id: memberId, kind })))
  const inChats = [...directChats(store).values()]
    .filter(({ placeId }) => seenPlace(store, id, placeId))
    .flatMap(chat => chat.members)
  const people = [...inServers, ...inChats].filter(other => other.kind === 'person' && other.id !== id)
  for (const userId of new Set(people.map(person => person.id)))
    tell(`accounts:${userId}`, 'acquaintanceChanged', { id })
}
