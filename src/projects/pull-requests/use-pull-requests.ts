import { pullRequestRecords } from '#modules/pull-request/records.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'

const MAX_LISTED = 200

/** The newest of a project. */
export const usePullRequests = (placeId: string) =>
  useRecordsView(pullRequestRecords, 'listForPlace', { placeId, limit: MAX_LISTED })
