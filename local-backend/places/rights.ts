import type { Grant } from '#modules/capability/data.ts'
import { capabilityRelations, ownerRelations } from '#modules/capability/relations.ts'
import type { Member } from '#modules/member/data.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { members } from './members.ts'
import { walletOf } from './wallets.ts'

/** Who may do what in a scope, such as `server:s1`. */
export const grants = (store: Store, scopeId: string) => store.table<Grant>(`grants ${scopeId}`)
export const grantKey = ({ object, relation, subject }: Pick<Grant, 'object' | 'relation' | 'subject'>) =>
  `${object} ${relation} ${subject}`

/** `s1` of `server:s1`. */
export const idOf = (scopeId: string) => scopeId.slice(scopeId.indexOf(':') + 1)

/** What only a server's owner may do. */
const OWNERS: ReadonlySet<string> = new Set(ownerRelations.slice(capabilityRelations.length))

/** What a business server keeps for those who have a seat. The others read, chat and join voice. */
const SEATED: ReadonlySet<string> = new Set([
  'can_ask_bots',
  'can_create_bots',
  'can_schedule_bot_work',
  'can_approve_steps',
  'can_create_projects',
  'can_publish_apps',
  'can_manage_environments',
  'can_manage_secrets',
  'can_manage_connectors',
  'can_manage_github',
])

/** Whether somebody may use bots and build in a server. Its owner pays for the seats, and bots need none. */
export function hasSeat(store: Store, serverId: string, userId: string): boolean {
  const object = `server:${serverId}`
  const member = members(store, serverId).get(userId)
  if (walletOf(store, object).seats === undefined || member?.owner || member?.kind === 'bot') return true
  return grants(store, object).get(grantKey({ object, relation: 'seat', subject: `user:${userId}` })) !== undefined
}

export const seatsGiven = (store: Store, scopeId: string): number =>
  [...grants(store, scopeId).values()].filter(({ relation }) => relation === 'seat').length

/** Whether a member may do something in a server: owners everything, admins nearly so, others what was granted. */
export function mayIn(store: Store, serverId: string, userId: string, relation: string): boolean {
  const member = members(store, serverId).get(userId)
  if (!member) return false
  if (member.owner) return true
  if (SEATED.has(relation) && !hasSeat(store, serverId, userId)) return false
  if (member.roles?.includes('admin')) return !OWNERS.has(relation)
  const holds = (right: string) => isGranted(store, member, `server:${serverId}`, right)
  return holds(relation) || (RUNS.has(relation) && holds('can_manage_server'))
}

/** Whoever may change a server's settings finds these among them. */
const RUNS: ReadonlySet<string> = new Set(['can_manage_channels', 'can_manage_emoji', 'can_manage_connectors'])

/** Whether a member sees to what a server pays: its wallet, its seats and what others may spend. */
export function paysFor(store: Store, serverId: string, userId: string): boolean {
  const member = members(store, serverId).get(userId)
  return member?.owner === true || member?.roles?.includes('billing_admin') === true
}

/** Whether somebody granted it to the member or to one of the member's roles. */
export function isGranted(store: Store, member: Member, object: string, relation: string): boolean {
  const { serverId, memberId, roles = [] } = member
  const table = grants(store, `server:${serverId}`)
  const subjects = [`user:${memberId}`, ...['member', ...roles].map(role => `server:${serverId}#${role}`)]
  return subjects.some(subject => table.get(grantKey({ object, relation, subject })))
}

/** Opens a private channel to people (`user:u1`) and roles (`server:s1#moderator`). */
export function letSee(
  { store, now }: Change,
  { id, serverId }: { readonly id: string; readonly serverId: string },
  subjects: readonly string[],
  grantedBy: string,
) {
  const scopeId = `server:${serverId}`
  for (const subject of subjects) {
    const tuple = { object: `channel:${id}`, relation: 'can_view_channel', subject }
    grants(store, scopeId).put(grantKey(tuple), { ...tuple, scopeId, grantedBy, grantedAt: now })
  }
}

const MODERATORS = 'can_manage_messages can_kick can_ban can_timeout can_moderate_voice can_manage_invites'
const PRIVATE = {
  member: 'can_create_projects can_invite can_preview_apps can_publish_apps can_ask_bots can_create_bots can_stop_bots',
  moderator: MODERATORS,
}

/** What the members and moderators of a server may do at first. */
const PRESETS: Readonly<Record<string, typeof PRIVATE>> = {
  standard: PRIVATE,
  business: PRIVATE,
  public: { member: 'can_ask_bots can_preview_apps', moderator: `${MODERATORS} can_stop_bots` },
}

/** The relations and subjects of a preset. Projects have members of their own, so theirs are empty. */
export const presetOf = (name: string, object: string) =>
  Object.entries(PRESETS[name] ?? {}).flatMap(([role, relations]) =>
    relations.split(' ').map(relation => ({ object, relation, subject: `${object}#${role}` })),
  )

export function grantStandardRights({ store, now }: Change, serverId: string, grantedBy: string) {
  const scopeId = `server:${serverId}`
  for (const tuple of presetOf('standard', scopeId)) {
    grants(store, scopeId).put(grantKey(tuple), { ...tuple, scopeId, grantedBy, grantedAt: now })
  }
}
