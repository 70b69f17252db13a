import { createContext, use, useMemo } from 'react'
import { identityInitials } from '#design/avatar/identity.ts'
import type { AvatarMember } from '../avatars/avatar-member.ts'
import { type ChatNativePerson, shownName } from './chat-person.ts'
import { tintOf } from './identity-hues.ts'

/** The people of the place that is open. */
export const MembersContext = createContext<readonly ChatNativePerson[]>([])

/** How a person is drawn. What else is known about them goes over it. */
export function memberLook(person: ChatNativePerson, extra: Partial<AvatarMember> = {}): AvatarMember {
  const { id, avatar, status, custom, customUntil } = person
  const look = {
    name: shownName(person),
    tint: tintOf(id),
    ...(avatar && { image: avatar }),
    ...((status === 'idle' || status === 'dnd') && { status }),
    ...(custom && (customUntil === undefined || customUntil > Date.now()) && { custom }),
    ...extra,
  }
  return { ...look, initials: look.initials ?? identityInitials(look.name) }
}

/** For lists of who can be mentioned: by the name that a mention is written with. */
export const mentionableLook = (person: ChatNativePerson): AvatarMember & { readonly id: string } => ({
  ...memberLook({ ...person, display: undefined }),
  id: person.id,
})

/** Looks people of the open place up. Who isn't there is known by the name given. */
export function useMemberLook(): (id: string, name: string) => AvatarMember {
  const members = use(MembersContext)
  return useMemo(() => {
    const byId = new Map(members.map(member => [member.id, member]))
    return (id, name) => memberLook(byId.get(id) ?? { id, name })
  }, [members])
}
