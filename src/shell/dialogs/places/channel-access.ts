import type { Role } from '#modules/member/data.ts'
import { serverPlaceId } from '#src/backend/backend.ts'

/** Who sees a channel. The viewers are people and roles as the rights name them; they count while it is private. */
export type ChannelAccess = { readonly private: boolean; readonly viewers: readonly string[] }

/** The right to see a private channel. Its server's owner and admins need none. */
export const seesChannel = (serverId: string, channelId: string) => ({
  scopeId: serverPlaceId(serverId),
  object: `channel:${channelId}`,
  relation: 'can_view_channel',
})

/** Who is let in, and who was shown in the dialog and isn't picked any more. */
export function accessChanges(before: readonly string[], { viewers }: ChannelAccess) {
  return {
    grant: viewers.filter(subject => !before.includes(subject)),
    revoke: before.filter(subject => !viewers.includes(subject)),
  }
}

export const personSubject = (personId: string): string => `user:${personId}`

export const roleSubject = (serverId: string, role: Role): string => `server:${serverId}#${role}`

/** The roles that a channel can be opened to. */
export const roleSubjects = (serverId: string) => [
  { subject: roleSubject(serverId, 'moderator'), name: 'Moderators' },
  { subject: roleSubject(serverId, 'billing_admin'), name: 'Billing admins' },
]
