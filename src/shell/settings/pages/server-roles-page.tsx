import { capabilityRelations } from '#modules/capability/relations.ts'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { rankAmong } from '#src/places/servers/member-rank.ts'
import { roleSubject } from '#src/settings/permissions/grants.ts'
import { ServerRolesGrid } from '#src/settings/permissions/server-roles-grid.tsx'
import { useServerGrants } from '#src/settings/permissions/use-server-grants.ts'
import type { ServerPageProps } from '../settings-page-props.ts'

export function ServerRolesPage({ workspace, server }: ServerPageProps) {
  const { grants, error, refresh, setPermission } = useServerGrants(server)
  const { me, can } = workspace
  const rank = rankAmong(server.members, me.id)
  if (!grants && error) return <LoadFailed what="the permissions" onRetry={() => void refresh()} />
  return (
    <ServerRolesGrid
      serverId={server._id}
      permissions={capabilityRelations}
      grants={grants}
      editable={(permission, role) =>
        can('can_manage_roles') && can(permission) && rank > (role === 'moderator' ? 1 : 0)
      }
      onChange={(permission, role, on) => setPermission(permission, roleSubject(server._id, role), on)}
    />
  )
}
