import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import type { ChatNativeDm } from './direct-chat.ts'

/** How the other side of a direct chat is drawn. */
export const directChatLook = ({ id, user, bot, with: other }: ChatNativeDm): AvatarMember =>
  memberLook(user, bot ? { bot, seed: other?.id ?? id } : {})

/** A direct chat's title. */
export const directChatName = ({ user, group }: Pick<ChatNativeDm, 'user' | 'group'>): string =>
  group ? user.name : `@${user.name}`
