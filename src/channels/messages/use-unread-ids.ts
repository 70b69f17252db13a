import { useMemo } from 'react'
import { readStateRecords } from '#modules/read-state/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { placeLocalId } from '#src/places/directory/place-id.ts'

/** Bare ids of the places with something unread. */
export function useUnreadIds(): ReadonlySet<string> {
  const marks = useNativeView(readStateRecords, 'mine', { limit: 100 }).data?.items
  return useMemo(
    () => new Set(marks?.flatMap(({ placeId, unread }) => (unread > 0 ? [placeLocalId(placeId)] : []))),
    [marks],
  )
}
