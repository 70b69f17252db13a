import { useCallback, useMemo } from 'react'
import type { Change } from '#modules/change/data.ts'
import { changeRecords } from '#modules/change/records.ts'
import { useCombinedViews } from '#src/records/combined-views.ts'
import { useRecords } from '#src/records/records-binding.tsx'

type LandedChanges = {
  /** One for each id. It stays the same object until a place's list changes. */
  readonly changes: readonly Change[]
  readonly loading: boolean
  /** At least one place's list could not be read. */
  readonly failed: boolean
  readonly retry: () => void
}

/** What has landed in all of these places. */
export const useLandedChanges = (placeIds: readonly string[]): readonly Change[] =>
  useLandedChangesState(placeIds).changes

/** The same, and how the reading goes. */
export function useLandedChangesState(placeIds: readonly string[]): LandedChanges {
  const { views } = useRecords(changeRecords)
  const viewOf = useCallback((placeId: string) => views.listForPlace({ placeId }), [views])
  const { all, loading, someFailed, retry } = useCombinedViews(placeIds, viewOf)
  const changes = useMemo(() => [...new Map(all.map(change => [change.id, change])).values()], [all])
  return { changes, loading, failed: someFailed, retry }
}
