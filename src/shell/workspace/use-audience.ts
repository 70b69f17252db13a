import { useMemo } from 'react'
import { capabilityRecords } from '#modules/capability/records.ts'
import type { ServerView } from '#src/places/directory/use-server-view.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import { personSubject, roleSubject, seesChannel } from '../dialogs/places/channel-access.ts'
import type { OpenChannel } from '../place/place-state.ts'

const NONE: readonly never[] = []

/** The members of a server who see its open channel. */
export function useAudience(server: ServerView | undefined, channel: OpenChannel | undefined): ServerView['members'] {
  const asked = server && channel?.private ? seesChannel(server._id, channel._id) : undefined
  const { data: grants } = useRecordsView(capabilityRecords, 'list', asked)
  const isPrivate = asked !== undefined
  return useMemo(() => {
    if (!server || !isPrivate) return server?.members ?? NONE
    const viewers = new Set(grants?.map(({ subject }) => subject))
    return server.members.filter(
      ({ id, role, roles }) =>
        role !== 'member' ||
        viewers.has(personSubject(id)) ||
        roles.some(held => viewers.has(roleSubject(server._id, held))),
    )
  }, [server, isPrivate, grants])
}
