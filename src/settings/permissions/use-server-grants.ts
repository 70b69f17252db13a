import { useMemo } from 'react'
import type { Grant } from '#modules/capability/data.ts'
import { capabilityRecords } from '#modules/capability/records.ts'
import { serverPlaceId, toastFailure } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import type { ServerView } from '#src/places/directory/use-server-view.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { PermissionGrant } from './grants.ts'
import type { Permission } from './permission-labels.ts'

/** Who was given what in a server, and the way to change that. */
export function useServerGrants({ _id: serverId, members }: Pick<ServerView, '_id' | 'members'>) {
  const placeId = serverPlaceId(serverId)
  const tuple = { scopeId: placeId, object: placeId }
  const { data, error, refresh } = useNativeView(capabilityRecords, 'list', tuple)
  const { grant, revoke } = useRecords(capabilityRecords).commands
  const grants = useMemo(() => {
    const names = new Map(members.map(member => [member.id, shownName(member)]))
    return data?.map(given => toPermissionGrant(given, names))
  }, [data, members])
  return {
    grants,
    error,
    refresh,
    setPermission: (relation: Permission, subject: string, on: boolean) => {
      const change = on ? grant : revoke
      void toastFailure(settleCommand<unknown>(change({ ...tuple, relation, subject }, { direct: true })))
    },
  }
}

const toPermissionGrant = (
  { relation, subject, grantedBy, grantedAt }: Grant,
  names: ReadonlyMap<string, string>,
): PermissionGrant => ({
  permission: relation,
  subject,
  by: names.get(grantedBy) ?? grantedBy,
  at: Date.parse(grantedAt),
})
