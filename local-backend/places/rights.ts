import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { members, type Member } from './members.ts'

/** Says that a subject holds a relation on an object, inside a scope such as `server:s1`. */
export type Grant = {
  readonly scopeId: string
  readonly object: string
  readonly relation: string
  /** `user:u1`, or everyone with a role: `server:s1#member`. */
  readonly subject: string
  readonly grantedBy: string
  readonly grantedAt: string
}

export const grants = (store: Store, scopeId: string) => store.table<Grant>(`grants ${scopeId}`)
export const grantKey = ({ object, relation, subject }: Pick<Grant, 'object' | 'relation' | 'subject'>) =>
  `${object} ${relation} ${subject}`

/** What only a server's owner may do. */
const OWNERS = new Set(['can_delete_server', 'can_set_spend_limits', 'can_set_visibility'])

/** Whether a member may do something in a server: owners everything, admins nearly so, others what was granted. */
export function mayIn(store: Store, serverId: string, userId: string, relation: string): boolean {
  const member = members(store, serverId).get(userId)
  if (!member) return false
  if (member.owner) return true
  if (member.roles?.includes('admin')) return !OWNERS.has(relation)
  return isGranted(store, member, `server:${serverId}`, relation)
}

/** Whether somebody granted it to the member or to one of the member's roles. */
export function isGranted(store: Store, member: Member, object: string, relation: string): boolean {
  const { serverId, memberId, roles = [] } = member
  const table = grants(store, `server:${serverId}`)
  const subjects = [`user:${memberId}`, ...['member', ...roles].map(role => `server:${serverId}#${role}`)]
  return subjects.some(subject => table.get(grantKey({ object, relation, subject })))
}

const MEMBERS =
  'can_create_projects can_invite can_preview_apps can_publish_apps can_ask_bots can_create_bots can_stop_bots'
const MODERATORS = 'can_manage_messages can_kick can_ban can_timeout can_moderate_voice can_manage_invites'

/** What the members and moderators of a new server may do. */
export function grantStandardRights({ store, now }: Change, serverId: string, grantedBy: string) {
  const object = `server:${serverId}`
  for (const [role, relations] of Object.entries({ member: MEMBERS, moderator: MODERATORS })) {
    for (const relation of relations.split(' ')) {
      const grant = { scopeId: object, object, relation, subject: `${object}#${role}`, grantedBy, grantedAt: now }
      grants(store, object).put(grantKey(grant), grant)
    }
  }
}
