import { useCallback } from 'react'
import { channelRecords } from '#modules/channel/records.ts'
import { projectRecords } from '#modules/project/records.ts'
import { useRecords } from '#src/records/records-binding.tsx'

/** Reads the lists again in which a new project shows. */
export function useRefreshProjects() {
  const { views: channels } = useRecords(channelRecords)
  const { views: projects } = useRecords(projectRecords)
  return useCallback(
    async (serverId?: string) => {
      const lists = serverId ? [channels.list({ serverId, includeArchived: true }), channels.list({ serverId })] : []
      await Promise.all([projects.list({}), ...lists].map(view => view.refresh()))
    },
    [channels, projects],
  )
}
