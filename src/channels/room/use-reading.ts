import { useEffect, useEffectEvent, useState } from 'react'
import { readStateRecords } from '#modules/read-state/records.ts'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'
import { useAttention } from '#src/places/presence/attention.ts'
import { useDmNotices } from '#src/places/unread/use-dm-notices.ts'
import { useMarkRead } from '#src/places/unread/use-mark-read.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import { type Shown, useMarkedElsewhere } from './use-marked-elsewhere.ts'

type Reading = Shown & {
  readonly placeId: string | undefined
  /** The newest messages are on show, and not covered. */
  readonly isShown: boolean
  readonly readOnView: boolean
}

/** A place that was marked unread by hand, in this window or elsewhere. */
type Kept = { readonly placeId: string; readonly by: 'here' | 'elsewhere'; readonly wasUnread: boolean }

const EVERYWHERE = { limit: 100 } as const

/** Marks a place read while somebody looks at it, unless it was marked unread by hand meanwhile. */
export function useReading({ placeId, isShown, readOnView, lastId, newestAt }: Reading) {
  const unread = useDmNotices().data?.channels ?? NONE
  const { views } = useRecords(readStateRecords)
  const entries = useRecordsView(readStateRecords, 'mine', EVERYWHERE).data?.items
  const markRead = useMarkRead()
  const isWatched = useAttention() && isShown
  const entry = entries?.find(known => known.placeId === placeId && (known.unread > 0 || known.mentions > 0))
  const isUnread = entry !== undefined
  const isRead = entries !== undefined && !isUnread
  const markedAt = useMarkedElsewhere(placeId, isWatched, isRead, { lastId, newestAt })

  const [kept, setKept] = useState<Kept>()
  const isKept = kept !== undefined && kept.placeId === placeId
  if (kept) {
    // It ends with another place, and once somebody has read the place elsewhere.
    const isOver = !isKept || (kept.wasUnread && !isUnread) || (kept.by === 'elsewhere' && !isWatched)
    if (isOver) setKept(undefined)
    else if (isUnread && !kept.wasUnread) setKept({ ...kept, wasUnread: true })
  } else if (isWatched && entry && markedAt !== undefined && entry.latestAt <= markedAt) {
    setKept({ placeId: entry.placeId, by: 'elsewhere', wasUnread: true })
  }

  // A message is told on its place's topic; not every backend tells of the count too.
  useTopicNews(placeId === undefined ? [] : [`places:${placeId}:messages`], ['sent'], () => {
    void views.mine(EVERYWHERE).refresh()
    void views.notices({}).refresh()
  })

  const isDue = readOnView && isWatched && isUnread && !isKept
  const mark = useEffectEvent(() => {
    if (placeId !== undefined) markRead(placeId, newestAt)
  })
  useEffect(() => {
    if (isDue) mark()
  }, [isDue, placeId, newestAt])

  return {
    unread,
    isReading: isWatched && !isKept,
    keepUnread: () => {
      if (placeId !== undefined) setKept({ placeId, by: 'here', wasUnread: false })
    },
    letRead: () => setKept(current => (current?.placeId === placeId ? undefined : current)),
  }
}

const NONE: readonly never[] = []
