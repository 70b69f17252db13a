import type { member } from '#modules/member/contract.ts'
import { accounts, shownName } from '../people/accounts.ts'
import { bans } from '../places/invites.ts'
import { leaveServer } from '../places/leaving.ts'
import { removals } from '../places/members.ts'
import { mayIn } from '../places/rights.ts'
import type { Handlers } from '../server/handlers.ts'
import { pageOf } from '../server/paging.ts'
import { memberToActOn } from './member-access.ts'
import { managedServer, seenServer } from './server-access.ts'

export const banHandlers: Pick<Handlers<typeof member>, 'ban' | 'lift' | 'bans'> = {
  ban({ reason, ...membership }, context) {
    const { store, userId, now, emit } = context
    const { serverId, memberId } = membership
    memberToActOn(context, membership, 'can_ban')
    const known = bans(store, serverId).get(memberId)
    if (known) return known
    const account = accounts(store).get(memberId)
    const name = account && shownName(account)
    const ban = { ...membership, name, by: userId, reason: reason || undefined, createdAt: now }
    bans(store, serverId).put(memberId, ban)
    emit('banned', ban)
    leaveServer(context, serverId, memberId, userId)
    return ban
  },

  lift(membership, context) {
    const { store, userId, refuse, emit } = context
    const { serverId, memberId } = membership
    seenServer(context, serverId)
    if (!mayIn(store, serverId, userId, 'can_ban')) throw refuse('NOT_ALLOWED')
    if (!bans(store, serverId).get(memberId)) return membership
    bans(store, serverId).remove(memberId)
    removals(store, serverId).remove(memberId)
    emit('lifted', membership)
    return membership
  },

  bans({ serverId, ...paging }, context) {
    const { store, refuse } = context
    managedServer(context, serverId, 'can_ban')
    const list = { list: `bans ${serverId}`, rows: bans(store, serverId).values() }
    const page = pageOf({ ...list, keyOf: ban => `${ban.createdAt} ${ban.memberId}` }, paging)
    if (!page) throw refuse('INVALID_CURSOR')
    return page
  },
}
