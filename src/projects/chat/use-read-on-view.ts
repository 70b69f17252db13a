import { useEffect, useEffectEvent } from 'react'
import { readStateRecords } from '#modules/read-state/records.ts'
import { useDocumentVisible } from '#src/backend/backend.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { useDmNotices } from '#src/places/unread/use-dm-notices.ts'
import { useRecords } from '#src/records/records-binding.tsx'

/** Takes the unread mark off a project while somebody looks at it. */
export function useReadOnView(projectId: string) {
  const { markRead } = useRecords(readStateRecords).commands
  const isUnread = useDmNotices().data?.all.includes(projectId) ?? false
  const isRead = useDocumentVisible() && isUnread
  const mark = useEffectEvent(() => void markRead({ placeId: toPlaceId(projectId) }))
  useEffect(() => {
    if (isRead) mark()
  }, [isRead, projectId])
}
