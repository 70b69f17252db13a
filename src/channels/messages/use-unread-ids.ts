import { useMemo } from 'react'
import { placeLocalId } from '#src/places/directory/place-id.ts'
import { useUnreadPlaces } from '#src/places/unread/use-unread-places.ts'

/** Bare ids of the places with something unread. */
export function useUnreadIds(): ReadonlySet<string> {
  const marks = useUnreadPlaces().data?.items
  return useMemo(
    () => new Set(marks?.flatMap(({ placeId, unread }) => (unread > 0 ? [placeLocalId(placeId)] : []))),
    [marks],
  )
}
