import { accounts } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'

export type Role = 'admin' | 'moderator' | 'billing_admin'

export type Member = {
  readonly serverId: string
  readonly memberId: string
  readonly kind: 'person' | 'bot'
  readonly name?: string
  readonly owner: boolean
  readonly roles?: readonly Role[]
  readonly timeoutUntil?: string
  readonly joinedAt: string
}

/** Who is in a server, by account. */
export const members = (store: Store, serverId: string) => store.table<Member>(`members ${serverId}`)

/** Who ranks higher may act on who ranks lower. */
export function rankOf(member: Member | undefined): number {
  if (member?.owner) return 3
  if (member?.roles?.includes('admin')) return 2
  return member?.roles?.includes('moderator') ? 1 : 0
}

export function addMember(
  { store, now }: Change,
  serverId: string,
  memberId: string,
  given: Partial<Member> = {},
): Member {
  const kind = accounts(store).get(memberId)?.kind ?? 'person'
  const member = { serverId, memberId, kind, owner: false, joinedAt: now, ...given }
  members(store, serverId).put(memberId, member)
  return member
}
