import { useMemo } from 'react'
import type { Change } from '#modules/change/data.ts'
import { projectOfPlace } from '#modules/project/place.ts'
import { serverPlaceId } from '#src/backend/backend.ts'
import { useServerProjects } from '#src/places/projects/use-server-projects.ts'
import { type LandedRecord, toLandedRecord } from './landed-record.ts'
import { useLandedChangesState } from './use-landed-changes.ts'

export type TrunkChange = {
  readonly change: Change
  readonly record: LandedRecord
  /** Nothing for a change of the server's own trunk. */
  readonly projectId?: string
  readonly projectName: string
}

/** What landed on a server's own trunk and in its active projects, newest first. */
export function useServerTrunk(serverId: string) {
  const projects = useServerProjects(serverId)
  const { activeProjects } = projects
  const projectIds = useMemo(() => activeProjects.map(({ id }) => id), [activeProjects])
  const serverPlace = serverPlaceId(serverId)
  const landed = useLandedChangesState([serverPlace, ...projectIds])
  const hasFailed = projects.error !== undefined || landed.failed

  const retry = () => {
    if (projects.error) void projects.refetch()
    if (landed.failed) landed.retry()
  }

  const changes = useMemo(() => {
    const names = new Map(activeProjects.map(({ id, name }) => [id, name]))
    const listed = landed.changes.flatMap((change): TrunkChange[] => {
      const projectId = projectOfPlace(change.placeId)
      const projectName = names.get(projectId)
      const record = toLandedRecord(change)
      if (projectName !== undefined) return [{ change, record, projectId, projectName }]
      return projectId === serverPlace ? [{ change, record, projectName: 'Server trunk' }] : []
    })
    return listed.sort((a, b) => b.record.at - a.record.at)
  }, [landed.changes, activeProjects, serverPlace])

  return {
    changes,
    projectIds,
    loading: projects.loading || landed.loading,
    /** Some of it could not be read; more may be there than `changes` tells. */
    failed: hasFailed,
    retry,
    refetchProjects: projects.refetch,
  }
}
