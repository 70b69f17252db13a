import { useMemo } from 'react'
import { channelRecords } from '#modules/channel/records.ts'
import type { Project } from '#modules/project/data.ts'
import { projectRecords } from '#modules/project/records.ts'
import type { Server } from '#modules/server/data.ts'
import { serverRecords } from '#modules/server/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { refetchAll } from '../directory/directory-query.ts'

export type ServerProject = Pick<Project, 'id' | 'name' | 'members'>

type ServerProjects = {
  readonly server?: Server
  readonly activeProjects: readonly ServerProject[]
  readonly ready: boolean
  readonly loading: boolean
  /** Only when nothing more is on its way. */
  readonly error?: Error
  readonly refetch: () => Promise<void>
}

/** A server with the projects that are under way in it. They are named after their channels. */
export function useServerProjects(serverId: string): ServerProjects {
  const server = useNativeView(serverRecords, 'get', { id: serverId })
  const channels = useNativeView(channelRecords, 'list', { serverId })
  const projects = useNativeView(projectRecords, 'list', {})
  const reads = [server, channels, projects]

  const activeProjects = useMemo(() => {
    const open = channels.data?.items.filter(({ kind, archived }) => kind === 'text' && !archived)
    const channelOf = new Map(open?.map(channel => [channel.id, channel]))
    return (projects.data ?? []).flatMap(({ id, name, members, state }) => {
      const channel = channelOf.get(id)
      return channel && state === 'active' ? [{ id, name: channel.name || name, members }] : []
    })
  }, [channels.data, projects.data])

  const ready = reads.every(({ data }) => data !== undefined)
  const loading = !ready && reads.some(({ status }) => status === 'loading')
  return {
    server: server.data,
    activeProjects,
    ready,
    loading,
    error: ready || loading ? undefined : reads.find(({ error }) => error)?.error,
    refetch: refetchAll(...reads),
  }
}
