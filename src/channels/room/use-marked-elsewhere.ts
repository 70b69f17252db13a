import { useEffect, useState } from 'react'
import { Mark } from '#modules/read-state/data.ts'
import { readStateRecords } from '#modules/read-state/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'
import { useRecords } from '#src/records/records-binding.tsx'

const SETTLE_MS = 250

export type Shown = {
  /** The last row of the conversation. */
  readonly lastId: string | undefined
  /** When the newest message of somebody else was sent. */
  readonly newestAt: string | undefined
}
type Seen = { readonly lastId: string; readonly at: string; readonly isBack: boolean }

/**
 * Tells that the person's mark moved back behind what somebody has before them here: they marked the place unread in
 * another window. Gives the time of the newest message then. A newer one, or an answer, makes it another matter.
 */
export function useMarkedElsewhere(
  placeId: string | undefined,
  isWatched: boolean,
  isRead: boolean,
  { lastId, newestAt }: Shown,
): string | undefined {
  const { views } = useRecords(readStateRecords)
  const [seen, setSeen] = useState<Seen>()
  if (seen && !isWatched) setSeen(undefined)
  useEffect(() => {
    if (!isWatched || !isRead || lastId === undefined || newestAt === undefined) return undefined
    const timer = setInterval(() => {
      if (views.mine({ limit: 100 }).isReading()) return // the message may not be counted yet
      clearInterval(timer)
      setSeen({ lastId, at: newestAt, isBack: false })
    }, SETTLE_MS)
    return () => clearInterval(timer)
  }, [views, isWatched, isRead, lastId, newestAt])

  const userId = currentProfileId()
  useTopicNews(userId === undefined ? [] : [`members:${userId}:reads`], ['unread'], payload => {
    const mark = Mark.safeParse(payload).data
    if (mark?.placeId !== placeId) return
    setSeen(known => (known && mark && mark.readThrough < known.at ? { ...known, isBack: true } : known))
  })
  return seen?.isBack && seen.lastId === lastId ? seen.at : undefined
}
