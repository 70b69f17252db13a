import { infrastructureRecords } from '#modules/infrastructure/records.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import type { ProjectData } from '../data/use-project-data.ts'
import type { ViewContents } from '../layout/project-views.ts'
import type { useWorkspaceRecords } from './use-workspace-records.ts'

/** Which of the project's views have something to show, once that is known of all: else their tabs would change places. */
export function useViewContents(
  placeId: string,
  { cards, pulls, outputs, files, loadingContents }: ReturnType<typeof useWorkspaceRecords>,
  loaded: ProjectData['loaded'],
  hasInfrastructure: boolean,
): ViewContents | undefined {
  const design = useRecordsView(infrastructureRecords, 'get', hasInfrastructure ? { placeId } : undefined)
  const isLoading = loadingContents || loaded === undefined || (hasInfrastructure && design.status === 'loading')
  if (isLoading) return undefined
  return {
    board: cards.length > 0,
    pullRequests: pulls.length > 0,
    outputs: outputs.length > 0 || files.length > 0,
    // For who may design it, and for all once there is something to see.
    infrastructure: design.data !== undefined && (loaded?.canEdit || design.data.graph.nodes.length > 0),
  }
}
