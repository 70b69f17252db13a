import type { ChatNativeMember } from '#src/places/directory/chat-member.ts'
import type { ServerRelation } from '#src/places/directory/use-server-view.ts'
import { memberRank } from '#src/places/servers/member-rank.ts'

type Ranked = Pick<ChatNativeMember, 'id' | 'role' | 'roles'>

export type Viewer = {
  readonly id: string
  /** Owns the server. */
  readonly owner: boolean
  readonly rank: number
  readonly can: (right: ServerRelation) => boolean
}

/** What somebody may do to a member of their server. */
export function memberRights({ id, owner, rank, can }: Viewer, member: Ranked) {
  const rankHere = memberRank(member)
  const isReachable = member.id !== id && member.role !== 'owner' && (rankHere === 0 || rank > rankHere)
  const changesRoles = owner || (can('can_manage_roles') && rank > Math.max(1, rankHere))
  const moderates = isReachable && (changesRoles || can('can_kick') || can('can_ban') || can('can_timeout'))
  return {
    changesRoles,
    moderates,
    timesOut: moderates && can('can_timeout'),
    removes: moderates && can('can_kick'),
    bans: moderates && can('can_ban'),
  }
}
