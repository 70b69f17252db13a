import { useEffect, useEffectEvent, useReducer } from 'react'
import type { ChatPlaceId } from '#modules/fields.ts'
import { Mark, type Entry } from '#modules/read-state/data.ts'
import { readStateRecords } from '#modules/read-state/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'
import { useAttention } from '#src/places/presence/attention.ts'
import { useDmNotices } from '#src/places/unread/use-dm-notices.ts'
import { useMarkRead } from '#src/places/unread/use-mark-read.ts'
import { EVERYWHERE, useUnreadPlaces } from '#src/places/unread/use-unread-places.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { nextReading, type ReadingNews } from './reading.ts'

type Shown = {
  readonly placeId: ChatPlaceId | undefined
  /** The newest messages are on show, and not covered. */
  readonly isShown: boolean
  readonly readOnView: boolean
  /** The last row of the conversation. */
  readonly lastId: string | undefined
  /** When the newest message of somebody else was sent. */
  readonly newestAt: string | undefined
}

/** Marks a place read while somebody looks at it, unless it was marked unread by hand meanwhile. */
export function useReading({ placeId, isShown, readOnView, lastId, newestAt }: Shown) {
  const unread = useDmNotices().data?.channels ?? NONE
  const { views } = useRecords(readStateRecords)
  const entries = useUnreadPlaces().data?.items
  const markRead = useMarkRead()
  const isWatched = useAttention() && isShown
  const unreadAt = entries && unreadIn(entries, placeId)

  const [last, tell] = useReducer(nextReading, {})
  const now: ReadingNews = { type: 'drawn', placeId, isWatched, lastId, unreadAt }
  const reading = nextReading(last, now)
  const keepUp = useEffectEvent(() => tell(now))
  useEffect(() => {
    if (reading !== last) keepUp()
  })

  const isRead = isWatched && entries !== undefined && unreadAt === undefined
  // The newest message may have yet to be counted, and so may a bot's answer that has just been finished.
  const isCounting = useEffectEvent(() => views.mine(EVERYWHERE).isReading() || reading.seen?.lastId === lastId)
  useEffect(() => {
    if (!isRead || lastId === undefined || newestAt === undefined) return undefined
    let isCurrent = true
    const mine = views.mine(EVERYWHERE)
    void (isCounting() ? mine.refresh() : Promise.resolve()).then(() => {
      const { status, data } = mine.getSnapshot()
      const isCounted = status === 'ready' && unreadIn(data?.items ?? [], placeId) === undefined
      if (isCurrent && isCounted) tell({ type: 'counted', lastId, at: newestAt })
    })
    return () => void (isCurrent = false)
  }, [views, placeId, isRead, lastId, newestAt])

  const userId = currentProfileId()
  useTopicNews(userId === undefined ? [] : [`members:${userId}:reads`], ['unread'], payload => {
    const mark = Mark.safeParse(payload).data
    if (mark && mark.placeId === placeId) tell({ type: 'marked', readThrough: mark.readThrough })
  })
  // A message is told on its place's topic; not every backend tells of the count too.
  useTopicNews(placeId === undefined ? [] : [`places:${placeId}:messages`], ['sent'], () => {
    views.mine(EVERYWHERE).hearNews()
    views.notices({}).hearNews()
  })

  const isDue = readOnView && isWatched && unreadAt !== undefined && !reading.kept
  const mark = useEffectEvent(() => {
    if (placeId !== undefined) markRead(placeId, newestAt)
  })
  useEffect(() => {
    if (isDue) mark()
  }, [isDue, placeId, newestAt])

  return {
    unread,
    isReading: isWatched && !reading.kept,
    keepUnread: () => tell({ type: 'kept unread' }),
    letRead: () => tell({ type: 'let go' }),
  }
}

/** The time of the newest unread message in a place. */
const unreadIn = (entries: readonly Entry[], placeId: string | undefined): string | undefined =>
  entries.find(entry => entry.placeId === placeId && (entry.unread > 0 || entry.mentions > 0))?.latestAt

const NONE: readonly never[] = []
