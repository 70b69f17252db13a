import type { Member, Role } from '#modules/member/data.ts'
import { accounts, shownName } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'

/** Who is in a server, by account. */
export const members = (store: Store, serverId: string) => store.table<Member>(`members ${serverId}`)
/** Until when those who left can't speak if they come back, by account. */
export const timeouts = (store: Store, serverId: string) => store.table<string>(`timeouts ${serverId}`)

/** When a moderator took somebody out last, by account. The invites of before don't let them in again. */
export const removals = (store: Store, serverId: string) => store.table<string>(`removals ${serverId}`)

/** People act on those who rank lower. */
export function rankOf(member: Member | undefined): number {
  if (member?.owner) return 3
  if (member?.roles?.includes('admin')) return 2
  return member?.roles?.includes('moderator') ? 1 : 0
}

/** A moderator sent them out for a while: they read on, and say and change nothing. */
export const isTimedOut = (store: Store, serverId: string, memberId: string): boolean =>
  (members(store, serverId).get(memberId)?.timeoutUntil ?? '') > new Date().toISOString()

export function addMember(
  { store, now }: Change,
  serverId: string,
  memberId: string,
  given: { readonly owner?: boolean; readonly roles?: Role[]; readonly name?: string | undefined } = {},
): Member {
  const kind = accounts(store).get(memberId)?.kind ?? 'person'
  const timeoutUntil = timeouts(store, serverId).get(memberId)
  const member = { serverId, memberId, kind, owner: false, joinedAt: now, timeoutUntil, ...given }
  members(store, serverId).put(memberId, member)
  removals(store, serverId).remove(memberId)
  return member
}

/** Answers the member as others see them now. */
export function changeMember({ store, now }: Change, known: Member, fields: Partial<Member>): Member {
  const changed = { ...known, ...fields }
  members(store, known.serverId).put(known.memberId, changed)
  return shownMember(store, changed, now)
}

/** A member as others see them now. */
export function shownMember(store: Store, member: Member, now: string): Member {
  const account = accounts(store).get(member.memberId)
  const name = member.name ?? (account && shownName(account))
  const { timeoutUntil = '' } = member
  return { ...member, name, timeoutUntil: timeoutUntil > now ? timeoutUntil : undefined }
}
