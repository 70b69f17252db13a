import { serverPlaceId } from '#src/backend/backend.ts'
import { formatShortDate } from '#src/lib/time/format-time.ts'
import type { AccessTarget } from './access-target.ts'
import type { Permission } from './permission-labels.ts'

/** A permission that somebody gave in a server. */
export type PermissionGrant = {
  readonly permission: string
  readonly subject: string
  /** Who gave it, and when in milliseconds. */
  readonly by?: string
  readonly at?: number
}

/** The roles to which permissions are given. The owner and admins have them all. */
export type GrantedRole = 'member' | 'moderator'

export const roleSubject = (serverId: string, role: GrantedRole): string => `${serverPlaceId(serverId)}#${role}`
export const memberSubject = (memberId: string): string => `user:${memberId}`

/** Who holds a permission by which grant. */
export function grantsOf(serverId: string, grants: readonly PermissionGrant[]) {
  const find = (permission: Permission, subject: string) =>
    grants.find(grant => grant.permission === permission && grant.subject === subject)
  return {
    hasRole: (permission: Permission, role: GrantedRole) => find(permission, roleSubject(serverId, role)) !== undefined,
    givenAlone: (permission: Permission, memberId: string) => find(permission, memberSubject(memberId)),
  }
}

type KnownGrants = ReturnType<typeof grantsOf>

/** Why somebody has a permission, each reason as a short text; empty when they don't have it. */
export function permissionSources(
  permission: Permission,
  target: AccessTarget,
  { hasRole, givenAlone }: KnownGrants,
  self = false,
): readonly string[] {
  const { id, name, role, moderator } = target
  if (role !== 'member') return [role === 'owner' ? 'From Owner' : 'From Admin']
  const alone = givenAlone(permission, id)
  return [
    ...(alone ? [`Given to ${self ? 'you' : name} alone${givenBy(alone)}`] : []),
    ...(moderator && hasRole(permission, 'moderator') ? ['From Moderator'] : []),
    ...(hasRole(permission, 'member') ? ['From Members'] : []),
  ]
}

const givenBy = ({ by, at }: PermissionGrant) =>
  `${by ? ` by ${by}` : ''}${at === undefined ? '' : ` on ${formatShortDate(at)}`}`
