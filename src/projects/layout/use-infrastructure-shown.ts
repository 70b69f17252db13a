import { infrastructureRecords } from '#modules/infrastructure/records.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'

/** Whether the infrastructure has a tab: for who may design it, and for all once there is something to see. */
export function useInfrastructureShown(placeId: string, enabled: boolean, canEdit: boolean): boolean {
  const { data } = useRecordsView(infrastructureRecords, 'get', enabled ? { placeId } : undefined)
  return enabled && data !== undefined && (canEdit || data.graph.nodes.length > 0)
}
