import { capabilityRelations } from '#modules/capability/relations.ts'
import type { AccessTarget } from './access-target.ts'
import type { PermissionGrant } from './grants.ts'
import { MemberAccess } from './member-access.tsx'
import { RolesChangeSummary } from './roles-change-summary.tsx'
import { ServerRolesGrid } from './server-roles-grid.tsx'
import { visibilityPermissionChange } from './visibility-change.ts'

const nothing = () => {}

export const grants: readonly PermissionGrant[] = [
  { permission: 'can_invite', subject: 'server:s1#member' },
  { permission: 'can_ban', subject: 'server:s1#moderator' },
  { permission: 'can_ban', subject: 'user:sam', by: 'Mara', at: new Date(2026, 10, 27).getTime() },
]

export const sam: AccessTarget = {
  id: 'sam',
  name: 'Sam',
  role: 'member',
  moderator: true,
  billingAdmin: false,
  bot: false,
}

const access = {
  serverId: 's1',
  permissions: capabilityRelations,
  grants,
  self: false,
  onRole: nothing,
  onGrant: nothing,
}

export const examples = {
  'what each role can do': (
    <ServerRolesGrid
      serverId="s1"
      permissions={capabilityRelations.slice(0, 12)}
      grants={grants}
      editable={permission => permission !== 'can_manage_roles'}
      onChange={nothing}
    />
  ),
  'a member whom the viewer may change': (
    <MemberAccess
      {...access}
      target={sam}
      roles={{ admin: true, moderator: true, billingAdmin: true }}
      editable={() => true}
    />
  ),
  'a bot that holds nothing': (
    <MemberAccess {...access} grants={[]} target={{ ...sam, name: 'Scout', moderator: false, bot: true }} />
  ),
  'what changes for a public server': <RolesChangeSummary change={visibilityPermissionChange('public')} />,
}
