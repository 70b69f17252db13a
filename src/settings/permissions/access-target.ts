import type { Member } from '#modules/member/data.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import type { ChatNativeMember } from '#src/places/directory/chat-member.ts'
import { memberRank } from '#src/places/servers/member-rank.ts'

/** The person or bot whose permissions are shown. */
export type AccessTarget = {
  readonly id: string
  readonly name: string
  readonly role: ChatNativeMember['role']
  readonly moderator: boolean
  readonly billingAdmin: boolean
  readonly bot: boolean
}

export const personTarget = (member: ChatNativeMember): AccessTarget => ({
  id: member.id,
  name: shownName(member),
  role: member.role,
  moderator: member.roles.includes('moderator'),
  billingAdmin: member.roles.includes('billing_admin'),
  bot: false,
})

/** Without its row among the members, a bot counts as a plain one. */
export const botTarget = ({ id, name }: { readonly id: string; readonly name: string }, member?: Member) =>
  ({
    id,
    name,
    role: member?.roles?.includes('admin') ? 'admin' : 'member',
    moderator: member?.roles?.includes('moderator') ?? false,
    billingAdmin: false,
    bot: true,
  }) satisfies AccessTarget

export const targetRank = ({ role, moderator }: AccessTarget): number =>
  memberRank({ role, roles: moderator ? ['moderator'] : [] })
