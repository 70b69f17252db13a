import type { member } from '#modules/member/contract.ts'
import type { AuditEntry } from '#modules/server/data.ts'
import { accounts } from '../people/accounts.ts'
import { recordDeed } from '../places/audit.ts'
import { invites, isLive, joinPauses, newInviteCode } from '../places/invites.ts'
import { mayIn } from '../places/rights.ts'
import { FOREVER, timeAfter } from '../server/fields.ts'
import type { Handlers } from '../server/handlers.ts'
import { managedServer, seenServer } from './server-access.ts'

const HOUR_MS = 3_600_000
const WEEK_HOURS = 7 * 24

type Names = 'pauseJoins' | 'makeInvite' | 'invites' | 'revokeInvite'

export const inviteHandlers: Pick<Handlers<typeof member>, Names> = {
  pauseJoins({ serverId, hours }, context) {
    const { store, userId, now, emit } = context
    managedServer(context, serverId, 'can_manage_invites')
    const known = joinPauses(store).get(serverId)
    if (hours === 0) {
      if (!known) return { serverId }
      joinPauses(store).remove(serverId)
    } else {
      joinPauses(store).put(serverId, hours === null ? FOREVER : timeAfter(now, hours * HOUR_MS))
    }
    const pausedUntil = joinPauses(store).get(serverId)
    const detail = { paused: hours !== 0, ...(hours && { hours }) }
    recordDeed(context, { serverId, kind: 'joins', by: userId, detail })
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
    return [...invites(store).values()].filter(invite => invite.serverId === serverId && isLive(invite, now)).reverse()
  },

  revokeInvite({ serverId, code }, context) {
    const { store, userId, now, emit } = context
    managedServer(context, serverId, 'can_manage_invites')
    const live = [...invites(store).values()].filter(
      invite => invite.serverId === serverId && isLive(invite, now) && (!code || invite.code === code),
    )
    const result = { serverId, ...(code && { code }), revoked: live.length }
    if (live.length === 0) return result
    for (const invite of live) invites(store).put(invite.code, { ...invite, stopped: true })
    const detail: AuditEntry['detail'] = code ? { revoked: code } : { revoked: 'all', count: live.length }
    recordDeed(context, { serverId, kind: 'invite', by: userId, detail })
    emit('inviteRevoked', result)
    return result
  },
}
