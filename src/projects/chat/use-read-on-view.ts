import { useEffect, useEffectEvent } from 'react'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { useAttention } from '#src/places/presence/attention.ts'
import { useDmNotices } from '#src/places/unread/use-dm-notices.ts'
import { useMarkRead } from '#src/places/unread/use-mark-read.ts'

/** Takes the unread mark off a project while somebody looks at it. */
export function useReadOnView(projectId: string) {
  const markRead = useMarkRead()
  const isUnread = useDmNotices().data?.all.includes(projectId) ?? false
  const isRead = useAttention() && isUnread
  const mark = useEffectEvent(() => void markRead(toPlaceId(projectId)))
  useEffect(() => {
    if (isRead) mark()
  }, [isRead, projectId])
}
