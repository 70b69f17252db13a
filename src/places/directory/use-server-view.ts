import { useMemo, useState } from 'react'
import { ownerRelations } from '#modules/capability/relations.ts'
import { capabilityRecords } from '#modules/capability/records.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { memberRecords } from '#modules/member/records.ts'
import { projectRecords } from '#modules/project/records.ts'
import { serverRecords } from '#modules/server/records.ts'
import { currentProfileId, serverPlaceId } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { byShownName } from '#src/people/looks/chat-person.ts'
import { type ChatNativeChannel, toChatNativeChannel } from './chat-channel.ts'
import { type ChatNativeMember, toChatNativeMember } from './chat-member.ts'
import { type ChatNativeServer, toChatNativeServer } from './chat-server.ts'
import { type DirectoryQuery, refetchAll } from './directory-query.ts'
import { isClosed, serverLoadState } from './server-load-state.ts'
import { useAccounts } from './use-accounts.ts'

/** What is asked about the signed-in person. A business server lets those with a seat use bots and build. */
export const serverRelations = [...ownerRelations, 'seat'] as const
export type ServerRelation = (typeof serverRelations)[number]

export type ServerView = ChatNativeServer & {
  /** Archived ones only where they belong to a project. */
  readonly channels: readonly ChatNativeChannel[]
  /** The people, by name; bots are listed by their places. */
  readonly members: readonly ChatNativeMember[]
  /** What the signed-in person may do on it; nothing until that is known. */
  readonly can?: readonly ServerRelation[]
}

type ServerQuery = DirectoryQuery<ServerView | null> & {
  /** Why the service closed the server. */
  readonly closed?: string
}

/** A server with its channels and people. Null: it isn't there for this person. */
export function useServerView(serverId: string | undefined): ServerQuery {
  const me = currentProfileId()
  const placeId = serverId && serverPlaceId(serverId)
  const server = useNativeView(serverRecords, 'get', serverId ? { id: serverId } : undefined)
  const channels = useNativeView(channelRecords, 'list', serverId ? { serverId, includeArchived: true } : undefined)
  const members = useNativeView(memberRecords, 'list', serverId ? { serverId, limit: 100 } : undefined)
  const projects = useNativeView(projectRecords, 'list', {})
  const own = placeId && me ? { scopeId: placeId, actorId: me, object: placeId } : undefined
  const rights = useNativeView(capabilityRecords, 'checkMany', own && { ...own, relations: [...ownerRelations] })
  const isBusiness = server.data?.kind === 'business'
  const seat = useNativeView(capabilityRecords, 'check', isBusiness && own ? { ...own, relation: 'seat' } : undefined)

  const people = useMemo(() => members.data?.items.filter(({ kind }) => kind === 'person'), [members.data])
  const accounts = useAccounts(useMemo(() => people?.map(({ memberId }) => memberId) ?? [], [people]))
  const load = serverLoadState(serverId, server, channels, { data: people, error: members.error })
  const isReady = load.status === 'ready'
  const data = useMemo(() => {
    if (!isReady || !server.data || !channels.data || !people) return undefined
    const projectOf = new Map(projects.data?.map(project => [project.id, project]))
    return {
      ...toChatNativeServer(server.data),
      channels: channels.data.items
        .filter(({ id, archived }) => !archived || projectOf.has(id))
        .map(channel => toChatNativeChannel(channel, projectOf.get(channel.id))),
      members: people.map(member => toChatNativeMember(member, accounts.get(member.memberId))).toSorted(byShownName),
      can:
        server.data.ownerId === me
          ? serverRelations
          : rights.data &&
            serverRelations.filter(relation =>
              relation === 'seat' ? seat.data?.allowed : rights.data?.allowed.includes(relation),
            ),
    }
  }, [isReady, server.data, channels.data, people, projects.data, accounts, rights.data, seat.data, me])

  const [refetches, setRefetches] = useState(0)
  const refetch = async () => {
    setRefetches(count => count + 1)
    const failed = [projects, rights].filter(({ error }) => error)
    await refetchAll(server, channels, members, ...failed)()
    setRefetches(count => count - 1)
  }
  return {
    data: load.status === 'unavailable' ? null : data,
    error: load.status === 'error' ? load.error : undefined,
    closed: isClosed(server.error) ? server.error.message : undefined,
    fetching: load.status === 'loading' || refetches > 0,
    refetch,
  }
}
