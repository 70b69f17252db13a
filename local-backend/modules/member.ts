import { member } from '#modules/member/contract.ts'
import type { Member } from '#modules/member/data.ts'
import { accounts, operators } from '../people/accounts.ts'
import { changingRights } from '../places/changing-rights.ts'
import { bans } from '../places/invites.ts'
import { leaveServer } from '../places/leaving.ts'
import { addMember, changeMember, members, rankOf, removals, shownMember } from '../places/members.ts'
import { isOpen, servers } from '../places/places.ts'
import { notAllowed } from '../server/endpoint.ts'
import { isSameTime, timeAfter } from '../server/fields.ts'
import { defineHandlers } from '../server/handlers.ts'
import { pageOf } from '../server/paging.ts'
import { memberToActOn } from './member-access.ts'
import { banHandlers } from './member-bans.ts'
import { inviteHandlers } from './member-invites.ts'
import { joiningHandlers } from './member-joining.ts'
import { managedServer, seenServer } from './server-access.ts'

const MINUTE_MS = 60_000

export const memberModule = defineHandlers(member, {
  add({ serverId, memberId, name }, context) {
    const { store, userId, now, emit } = context
    const { ownerId } = managedServer(context, serverId, 'can_manage_server')
    const known = members(store, serverId).get(memberId)
    // People come in by themselves, and bots with who made them.
    const isOwnBot = accounts(store).get(memberId)?.madeBy === userId
    const isBanned = bans(store, serverId).get(memberId) !== undefined
    if (!known && (isBanned || (!isOwnBot && !operators(store).get(userId)))) throw notAllowed()
    // The server says who owns it, whatever the input says.
    const add = () => addMember(context, serverId, memberId, { name, owner: memberId === ownerId })
    const added = known ?? changingRights(context, serverId, add)
    const shown = shownMember(store, added, now)
    if (!known) emit('joined', shown)
    return shown
  },

  get({ serverId, memberId }, context) {
    const { store, now, refuse } = context
    const known = members(store, seenServer(context, serverId).id).get(memberId)
    if (!known) throw refuse('NOT_FOUND')
    return shownMember(store, known, now)
  },

  ...joiningHandlers,

  leave({ serverId }, context) {
    const { store, userId, refuse } = context
    if (!isOpen(servers(store).get(serverId))) throw refuse('NOT_FOUND')
    if (members(store, serverId).get(userId)?.owner) throw refuse('OWNER_STAYS')
    leaveServer(context, serverId, userId)
    return { serverId, memberId: userId }
  },

  remove(membership, context) {
    const { serverId, memberId } = membership
    if (!memberToActOn(context, membership, 'can_kick')) return membership
    leaveServer(context, serverId, memberId, context.userId)
    removals(context.store, serverId).put(memberId, context.now)
    return membership
  },

  list({ serverId, ...paging }, context) {
    const { store, now, refuse } = context
    const rows = members(store, seenServer(context, serverId).id).values()
    const page = pageOf({ list: `members ${serverId}`, rows, keyOf: age }, paging)
    if (!page) throw refuse('INVALID_CURSOR')
    return { ...page, items: page.items.map(row => shownMember(store, row, now)) }
  },

  setRole({ role, on, ...membership }, context) {
    const { store, userId, now, refuse, emit } = context
    const { serverId } = membership
    const known = memberToActOn(context, membership, 'can_manage_roles')
    const own = members(store, serverId).get(userId)
    const isBusiness = servers(store).get(serverId)?.kind === 'business'
    const billable = isBusiness && known?.kind === 'person'
    // Only the owner makes admins, and a moderator makes nobody one.
    const may = role === 'admin' ? own?.owner : rankOf(own) > 1 && (role === 'moderator' || billable)
    if (!known || !may) throw refuse('NOT_ALLOWED')

    const { roles = [] } = known
    if (roles.includes(role) === on) return shownMember(store, known, now)
    const changed = changingRights(context, serverId, () =>
      changeMember(context, known, { roles: on ? [...roles, role] : roles.filter(other => other !== role) }),
    )
    emit('roleChanged', changed)
    return changed
  },

  timeout({ minutes, ...membership }, context) {
    const { store, now, refuse, emit } = context
    const { serverId } = membership
    const known = memberToActOn(context, membership, 'can_timeout')
    if (!known) throw refuse('NOT_ALLOWED')
    const isFree = (known.timeoutUntil ?? '') <= now
    if (isFree && minutes === 0) return shownMember(store, known, now)
    const timeoutUntil = minutes > 0 ? timeAfter(now, minutes * MINUTE_MS) : undefined
    if (isSameTime(known.timeoutUntil, timeoutUntil)) return shownMember(store, known, now)
    const changed = changingRights(context, serverId, () => changeMember(context, known, { timeoutUntil }))
    emit('timedOut', changed)
    return changed
  },

  ...inviteHandlers,
  ...banHandlers,
})

const age = ({ joinedAt, memberId }: Member) => `${joinedAt} ${memberId}`
