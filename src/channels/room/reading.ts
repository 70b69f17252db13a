/** What is known of how somebody reads a place. */
export type Reading = {
  readonly placeId?: string
  /** What they had before them when all of it was counted as read, and whether their mark has moved back since. */
  readonly seen?: { readonly lastId: string; readonly at: string; readonly isBehind?: true }
  /** They marked the place unread by hand, here or in another window; `isTold` once it is listed as unread. */
  readonly kept?: { readonly by: 'here' | 'elsewhere'; readonly isTold: boolean }
}

export type ReadingNews =
  /** How the place stands now: its last row, and the time of its newest unread message. */
  | { type: 'drawn'; placeId?: string; isWatched: boolean; lastId?: string; unreadAt?: string }
  /** All up to a message of somebody else is read. */
  | { type: 'counted'; lastId: string; at: string }
  /** The person's mark, which tells of a new message too. */
  | { type: 'marked'; readThrough: string }
  | { type: 'kept unread' }
  | { type: 'let go' }

/** What follows from the news. Whoever looks at a place reads it, as long as it isn't `kept`. */
export function nextReading(reading: Reading, news: ReadingNews): Reading {
  const { seen, kept } = reading
  switch (news.type) {
    case 'drawn':
      return drawn(reading, news)
    case 'counted':
      return { ...reading, seen: { lastId: news.lastId, at: news.at } }
    case 'marked':
      return seen && news.readThrough < seen.at ? { ...reading, seen: { ...seen, isBehind: true } } : reading
    case 'kept unread':
      return { ...reading, kept: { by: 'here', isTold: false } }
    case 'let go':
      return kept ? { ...reading, kept: undefined } : reading
  }
}

function drawn(reading: Reading, now: Extract<ReadingNews, { type: 'drawn' }>): Reading {
  const { placeId, isWatched, lastId, unreadAt } = now
  const { seen, kept } = reading
  const isUnread = unreadAt !== undefined
  if (reading.placeId !== placeId) return { placeId }
  if (!isWatched && (seen ?? kept?.by === 'elsewhere')) {
    return { placeId, kept: kept?.by === 'here' ? kept : undefined }
  }
  // Somebody has read it in another window.
  if (kept?.isTold && !isUnread) return { ...reading, kept: undefined }
  if (kept && !kept.isTold && isUnread) return { ...reading, kept: { ...kept, isTold: true } }
  // A newer message, or an answer of their own, makes a place unread as well.
  const isByHand = seen?.isBehind && seen.lastId === lastId && isUnread && unreadAt <= seen.at
  return isByHand && !kept ? { ...reading, kept: { by: 'elsewhere', isTold: true } } : reading
}
