import type { member } from '#modules/member/contract.ts'
import { accounts } from '../people/accounts.ts'
import { invites, joinPauses, liveInvites, newInviteCode } from '../places/invites.ts'
import { mayIn } from '../places/rights.ts'
import { FOREVER, isSameTime, timeAfter } from '../server/fields.ts'
import type { Handlers } from '../server/handlers.ts'
import { managedServer, seenServer } from './server-access.ts'

const HOUR_MS = 3_600_000
const WEEK_HOURS = 7 * 24

type Names = 'pauseJoins' | 'makeInvite' | 'invites' | 'revokeInvite'

export const inviteHandlers: Pick<Handlers<typeof member>, Names> = {
  pauseJoins({ serverId, hours }, context) {
    const { store, now, emit } = context
    managedServer(context, serverId, 'can_manage_invites')
    const known = joinPauses(store).get(serverId)
    if (hours === 0) {
      if (!known) return { serverId }
      joinPauses(store).remove(serverId)
    } else {
      const until = hours === null ? FOREVER : timeAfter(now, hours * HOUR_MS)
      if (isSameTime(known, until)) return { serverId, pausedUntil: known }
      joinPauses(store).put(serverId, until)
    }
    const pausedUntil = joinPauses(store).get(serverId)
    emit('joinsPaused', { serverId, pausedUntil })
    return { serverId, pausedUntil }
  },

  makeInvite({ serverId, hours = WEEK_HOURS, maxUses }, context) {
    const { store, userId, now, refuse, emit } = context
    seenServer(context, serverId)
    if (accounts(store).get(userId)?.isGuest) throw refuse('ACCOUNT_NOT_CLAIMED')
    if (!mayIn(store, serverId, userId, 'can_invite')) throw refuse('NOT_ALLOWED')
    const code = newInviteCode(store)
    const expiresAt = hours === null ? undefined : timeAfter(now, hours * HOUR_MS)
    const invite = { code, serverId, createdBy: userId, createdAt: now, expiresAt, maxUses, uses: 0 }
    invites(store).put(code, invite)
    emit('inviteMade', invite)
    return invite
  },

  invites({ serverId }, context) {
    const { store, now } = context
    managedServer(context, serverId, 'can_manage_invites')
    return liveInvites(store, serverId, now)
  },

  revokeInvite({ serverId, code }, context) {
    const { store, now, emit } = context
    managedServer(context, serverId, 'can_manage_invites')
    const live = liveInvites(store, serverId, now).filter(invite => !code || invite.code === code)
    const result = { serverId, ...(code && { code }), revoked: live.length }
    if (live.length === 0) return result
    for (const invite of live) invites(store).put(invite.code, { ...invite, stopped: true })
    emit('inviteRevoked', result)
    return result
  },
}
