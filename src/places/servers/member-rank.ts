import type { ChatNativeMember } from '../directory/chat-member.ts'

/** Who outranks whom in a server. */
export function memberRank({ role, roles }: Pick<ChatNativeMember, 'role' | 'roles'>): number {
  if (role === 'owner') return 3
  if (role === 'admin') return 2
  return roles.includes('moderator') ? 1 : 0
}
