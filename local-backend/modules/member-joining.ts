import type { member } from '#modules/member/contract.ts'
import type { Member } from '#modules/member/data.ts'
import type { Server } from '#modules/server/data.ts'
import { accounts } from '../people/accounts.ts'
import { verifyEmailFirst } from '../people/verified-email.ts'
import { changingRights } from '../places/changing-rights.ts'
import { bans, invites, isLive, joinPauses } from '../places/invites.ts'
import { addMember, members, removals, shownMember } from '../places/members.ts'
import { tellPlace } from '../places/place-lines.ts'
import { isOpen, servers } from '../places/places.ts'
import { tellStatus } from '../places/presence.ts'
import { Refusal } from '../server/endpoint.ts'
import type { Caller, Handlers } from '../server/handlers.ts'

export const joiningHandlers: Pick<Handlers<typeof member>, 'join' | 'acceptInvite'> = {
  join({ serverId, acceptRules }, context) {
    const { store, userId, now, refuse, emit } = context
    const server = servers(store).get(serverId)
    const known = members(store, serverId).get(userId)
    if (!server || !isOpen(server)) throw refuse('NOT_FOUND')
    if (known) return shownMember(store, known, now)
    if (server.visibility !== 'public') throw refuse('NOT_FOUND')
    const joined = join(context, server, acceptRules)
    emit('joined', joined)
    return joined
  },

  acceptInvite({ code, acceptRules }, context) {
    const { store, userId, now, refuse, emit } = context
    const invite = invites(store).get(code)
    const server = invite && servers(store).get(invite.serverId)
    if (!server || !isOpen(server)) throw refuse('NOT_FOUND')
    const known = members(store, server.id).get(userId)
    if (known) return shownMember(store, known, now)
    const isOld = server.visibility !== 'public' && invite.createdAt < (removals(store, server.id).get(userId) ?? '')
    if (isOld || !isLive(invite, now)) throw refuse('INVITE_ENDED')
    const joined = join(context, server, acceptRules)
    invites(store).put(code, { ...invite, uses: invite.uses + 1 })
    emit('joined', joined)
    return joined
  },
}

type Newcomer = Caller<'BANNED' | 'ACCOUNT_NOT_CLAIMED' | 'NOT_ALLOWED'>

/** People are listed by the name of their account, whatever name the input gives: it could be somebody else's. */
function join(context: Newcomer, server: Server, acceptRules: boolean | undefined): Member {
  const { store, userId, now } = context
  checkJoinRules(context, server, acceptRules)
  const joined = changingRights(context, server.id, () => addMember(context, server.id, userId))
  const shown = shownMember(store, joined, now)
  tellPlace(context, userId, `server:${server.id}`, { kind: 'joined', text: `${shown.name} joined the server.` })
  tellStatus(context, userId)
  return shown
}

/** A refusal that the person can do something about has a code of its own, from which the join screens go on. */
function checkJoinRules({ store, userId, now, refuse }: Newcomer, server: Server, acceptRules = false) {
  if (bans(store, server.id).get(userId)) throw refuse('BANNED')
  if ((joinPauses(store).get(server.id) ?? '') > now) {
    throw new Refusal(403, 'NOT_ALLOWED', 'The server takes nobody in for now. The invite works again later.')
  }

  const account = accounts(store).get(userId)
  const { emailDomains = [], rules } = server
  const isPublic = server.visibility === 'public'
  if (!isPublic && emailDomains.length === 0) return
  if (!account || account.isGuest) throw refuse('ACCOUNT_NOT_CLAIMED')
  if (!account.emailVerifiedAt) throw verifyEmailFirst()
  const domain = account.email.toLowerCase().replace(/^.*@/, '')
  if (emailDomains.length > 0 && !emailDomains.includes(domain)) throw refuse('NOT_ALLOWED')
  if (isPublic && rules && !acceptRules) {
    throw new Refusal(403, 'NEEDS_RULES', `Accept the server’s rules first.\n\n${rules}`)
  }
}
