import type { Member } from '#modules/member/data.ts'
import { members, rankOf } from '../places/members.ts'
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
