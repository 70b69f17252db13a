import type { Account } from '#modules/account/data.ts'
import type { Member, Role } from '#modules/member/data.ts'
import { type ChatNativePerson, toChatNativePerson } from '#src/people/looks/chat-person.ts'

/** A person in a server. Times are milliseconds. */
export type ChatNativeMember = ChatNativePerson & {
  readonly joined: number
  readonly role: 'owner' | 'admin' | 'member'
  readonly roles: readonly Role[]
  /** When the time-out ends. */
  readonly timeout: number | null
  /** When they asked for a seat that nobody has answered yet. */
  readonly seatAsked?: number
  readonly seatAnswer?: { readonly ok: boolean; readonly at: number }
}

/** The account may not be known yet. */
export function toChatNativeMember(member: Member, account?: Account): ChatNativeMember {
  const { memberId, name, owner, roles = [], timeoutUntil, joinedAt, seatAsked, seatAnswer } = member
  return {
    ...(account ? toChatNativePerson(account) : { id: memberId, name: name ?? memberId }),
    joined: Date.parse(joinedAt),
    role: owner ? 'owner' : roles.includes('admin') ? 'admin' : 'member',
    roles,
    timeout: timeoutUntil ? Date.parse(timeoutUntil) : null,
    ...(seatAsked && { seatAsked: Date.parse(seatAsked) }),
    ...(seatAnswer && { seatAnswer: { ok: seatAnswer.ok, at: Date.parse(seatAnswer.at) } }),
  }
}
