import type { ChatNativeMember } from '../directory/chat-member.ts'

type Ranked = Pick<ChatNativeMember, 'role' | 'roles'>

/** Who outranks whom in a server. */
export function memberRank({ role, roles }: Ranked): number {
  if (role === 'owner') return 3
  if (role === 'admin') return 2
  return roles.includes('moderator') ? 1 : 0
}

/** 0 for somebody who isn't among the members. */
export function rankAmong(members: readonly (Ranked & { readonly id: string })[], id: string): number {
  const member = members.find(known => known.id === id)
  return member ? memberRank(member) : 0
}
