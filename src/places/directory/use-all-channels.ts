import { useMemo } from 'react'
import { channelRecords } from '#modules/channel/records.ts'
import { projectRecords } from '#modules/project/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { useViews } from '#src/records/follow-views.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { type ChatNativeChannel, toChatNativeChannel } from './chat-channel.ts'
import { type DirectoryQuery, refetchAll } from './directory-query.ts'
import { isUnavailable } from './server-load-state.ts'
import { useMyServers } from './use-my-servers.ts'

export type ServerChannel = ChatNativeChannel & { readonly server_name: string }

/** The channels of all servers that the signed-in person is in. Archived ones are left out. */
export function useAllChannels(enabled = true): DirectoryQuery<readonly ServerChannel[]> {
  const servers = useMyServers(enabled)
  const projects = useNativeView(projectRecords, 'list', enabled ? {} : undefined)
  const { views } = useRecords(channelRecords)
  const inputs = (servers.items ?? []).map(({ id }) => ({ serverId: id, includeArchived: true }))
  const channels = useViews(views.list, inputs)

  const data = useMemo(() => {
    if (!servers.items) return undefined
    const projectOf = new Map(projects.data?.map(project => [project.id, project]))
    return servers.items.flatMap(({ name }, index) => {
      const listed = channels.states[index]?.data?.items ?? []
      return listed
        .filter(({ id, archived }) => !archived && projectOf.get(id)?.state !== 'archived')
        .map(channel => ({ ...toChatNativeChannel(channel, projectOf.get(channel.id)), server_name: name }))
    })
  }, [servers.items, projects.data, channels.states])

  // A server that refuses has closed, or let the person go.
  const failure = channels.states.find(({ data: known, error }) => !known && error && !isUnavailable(error))?.error
  const isLoading = !servers.items || channels.states.some(({ status }) => status === 'loading')
  return {
    data,
    error: servers.error ?? failure,
    fetching: enabled && isLoading && !servers.error,
    refetch: refetchAll(servers, projects, channels),
  }
}
