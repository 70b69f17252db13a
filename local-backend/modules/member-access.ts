import type { Member } from '#modules/member/data.ts'
import type { AuditEntry } from '#modules/server/data.ts'
import { accounts, shownName } from '../people/accounts.ts'
import { recordDeed } from '../places/audit.ts'
import { members, rankOf } from '../places/members.ts'
import { tellPlace } from '../places/place-lines.ts'
import { mayIn } from '../places/rights.ts'
import type { Caller } from '../server/handlers.ts'
import { seenServer } from './server-access.ts'

/** The member on whom the caller may use a right. Nobody acts on themselves, the owner, or who ranks as high. */
export function memberToActOn(
  context: Caller<'NOT_FOUND' | 'OWNER_STAYS' | 'NOT_ALLOWED'>,
  { serverId, memberId }: { readonly serverId: string; readonly memberId: string },
  right: string,
): Member | undefined {
  const { store, userId, refuse } = context
  seenServer(context, serverId)
  if (!mayIn(store, serverId, userId, right)) throw refuse('NOT_ALLOWED')
  const member = members(store, serverId).get(memberId)
  if (member?.owner) throw refuse('OWNER_STAYS')
  const rank = rankOf(member)
  const outranked = rank === 0 || rankOf(members(store, serverId).get(userId)) > rank
  if (memberId === userId || !outranked) throw refuse('NOT_ALLOWED')
  return member
}

/** Notes in a server's log what was done to a person. */
export function recordAbout(
  context: Caller<never>,
  { serverId, memberId }: { readonly serverId: string; readonly memberId: string },
  kind: AuditEntry['kind'],
  detail: AuditEntry['detail'],
) {
  const account = accounts(context.store).get(memberId)
  const target = { targetId: memberId, ...(account && { targetName: shownName(account) }) }
  recordDeed(context, { serverId, kind, by: context.userId, detail, ...target })
  if ((kind !== 'moderation' && kind !== 'role') || !account) return
  // Why somebody was banned is for those who read the log.
  const { reason: _, ...deed } = detail ?? {}
  const data = { action: kind, ...deed, target: shownName(account) }
  tellPlace(context, context.userId, `server:${serverId}`, { kind: 'moderated', text: data.target, data })
}
