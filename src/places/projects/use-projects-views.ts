import { cardRecords } from '#modules/card/records.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { useCombinedViews } from '#src/records/combined-views.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useCallback } from 'react'

/** The cards of several projects as one list. */
export function useProjectsCards(projectIds: readonly string[]) {
  const { views } = useRecords(cardRecords)
  return useCombinedViews(
    projectIds,
    useCallback(projectId => views.list({ projectId }), [views]),
  )
}

/** The threads of several projects as one list. */
export function useProjectsThreads(projectIds: readonly string[]) {
  const { views } = useRecords(threadRecords)
  return useCombinedViews(
    projectIds,
    useCallback(projectId => views.list({ projectId }), [views]),
  )
}
