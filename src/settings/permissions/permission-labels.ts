import type { capabilityRelations } from '#modules/capability/relations.ts'
import type { ServerRelation } from '#src/places/directory/use-server-view.ts'

/** What can be given to a person, a bot or a role. */
export type Permission = (typeof capabilityRelations)[number]

type Group = 'Server' | 'People' | 'Bots' | 'Building'

const permissionLabels: Partial<Record<ServerRelation, readonly [label: string, group: Group]>> = {
  can_manage_server: ["Change the server's settings", 'Server'],
  can_manage_roles: ['Manage roles and permissions', 'Server'],
  can_view_audit_log: ['See the audit log', 'Server'],
  can_manage_channels: ['Manage channels', 'Server'],
  can_kick: ['Remove people', 'People'],
  can_ban: ['Ban people', 'People'],
  can_timeout: ['Time people out', 'People'],
  can_manage_messages: ["Manage other people's messages", 'People'],
  can_moderate_voice: ['Moderate voice', 'People'],
  can_manage_call_summaries: ['Change call summaries', 'Server'],
  can_manage_emoji: ['Manage emoji', 'Server'],
  can_schedule_bot_work: ['Schedule bot work', 'Bots'],
  can_manage_github: ['Manage GitHub', 'Building'],
  can_create_projects: ['Start projects', 'Building'],
  can_invite: ['Invite people', 'People'],
  can_ask_bots: ['Ask bots', 'Bots'],
  can_create_bots: ['Make bots', 'Bots'],
  can_manage_bots: ["Manage other people's bots", 'Bots'],
  can_stop_bots: ['Stop bots', 'Bots'],
  can_manage_environments: ['Change environments', 'Building'],
  can_manage_secrets: ['Change secrets', 'Building'],
  can_manage_connectors: ['Change connectors', 'Building'],
  can_preview_apps: ['Preview apps', 'Building'],
  can_publish_apps: ['Publish apps', 'Building'],
  can_approve_steps: ["Answer other people's bot steps", 'Bots'],
  can_manage_invites: ['See and revoke invite links', 'People'],
}

/** The person is asked before they give one of these. */
export const isGrave = (permission: Permission): boolean =>
  permission === 'can_publish_apps' || permission === 'can_manage_secrets'

export function permissionLabel(permission: Permission): string {
  const words = permissionWords(permission)
  return permissionLabels[permission]?.[0] ?? words.charAt(0).toUpperCase() + words.slice(1)
}

/** As it stands inside a sentence. */
export const permissionDeed = (permission: Permission): string => permissionLabel(permission).toLowerCase()

/** "create projects" */
export const permissionWords = (permission: Permission): string => permission.replace(/^can_/, '').replaceAll('_', ' ')

const GROUPS = ['Server', 'People', 'Bots', 'Building', 'Other'] as const

/** The groups that hold some of them. */
export const groupPermissions = (permissions: readonly Permission[]) =>
  GROUPS.map(name => ({
    name,
    permissions: permissions.filter(permission => (permissionLabels[permission]?.[1] ?? 'Other') === name),
  })).filter(group => group.permissions.length > 0)
