import type { Role } from '#modules/member/data.ts'

type Ranked = { readonly role: 'owner' | 'admin' | 'member'; readonly roles: readonly Role[] }

/** Who stands higher may moderate who stands lower. */
export function rankOf({ role, roles }: Ranked): number {
  if (role === 'owner') return 3
  if (role === 'admin') return 2
  return roles.includes('moderator') ? 1 : 0
}

/** Somebody who has left can always be moderated, and so can everybody without a role. */
export const mayModerate = (me: Ranked | undefined, member: Ranked | undefined): boolean =>
  !member || rankOf(member) === 0 || (me !== undefined && rankOf(member) < rankOf(me))
