import { useEffect, useEffectEvent, useState } from 'react'
import { readStateRecords } from '#modules/read-state/records.ts'
import { useDocumentVisible } from '#src/backend/backend.ts'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'
import { useDmNotices } from '#src/places/unread/use-dm-notices.ts'
import { useRecords } from '#src/records/records-binding.tsx'

type Reading = {
  readonly channelId: string | undefined
  readonly placeId: string | undefined
  /** The newest messages are on show, and not covered. */
  readonly isShown: boolean
  readonly readOnView: boolean
  /** The newest message of somebody else. */
  readonly newestId: string | undefined
}

/** Marks a place read while somebody looks at it, unless they have just marked it unread. */
export function useReading({ channelId, placeId, isShown, readOnView, newestId }: Reading) {
  const notices = useDmNotices()
  const { commands, views } = useRecords(readStateRecords)
  const isWatched = useDocumentVisible() && isShown
  const isUnread = channelId !== undefined && (notices.data?.all.includes(channelId) ?? false)

  const [kept, setKept] = useState<{ readonly channelId: string; readonly wasUnread: boolean }>()
  const isKept = kept !== undefined && kept.channelId === channelId
  // It ends with another place, and once somebody has read the place elsewhere.
  if (kept && (!isKept || (kept.wasUnread && !isUnread))) setKept(undefined)
  else if (kept && isUnread && !kept.wasUnread) setKept({ ...kept, wasUnread: true })

  // A message is told on its place's topic; not every backend tells of the count too.
  useTopicNews(placeId === undefined ? [] : [`places:${placeId}:messages`], ['sent'], () => {
    void views.mine({ limit: 100 }).refresh()
    void views.notices({}).refresh()
  })

  const isRead = readOnView && isWatched && isUnread && !isKept
  const mark = useEffectEvent(() => {
    if (placeId !== undefined) commands.markRead({ placeId })
  })
  useEffect(() => {
    if (isRead) mark()
  }, [isRead, placeId, newestId])

  return {
    unread: notices.data?.channels ?? NONE,
    isReading: isWatched && !isKept,
    keepUnread: () => {
      if (channelId !== undefined) setKept({ channelId, wasUnread: false })
    },
    letRead: () => setKept(current => (current?.channelId === channelId ? undefined : current)),
  }
}

const NONE: readonly never[] = []
