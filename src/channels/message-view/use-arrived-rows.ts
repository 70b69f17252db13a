import { useCallback, useState } from 'react'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { type Arrivals, firstArrivals, nextArrivals, withoutMention } from './arrivals.ts'

/** Follows what comes while a place is open, from when its history is there. */
export function useArrivedRows(
  place: string | undefined,
  messages: readonly RowMessage[],
  loaded: boolean,
  unreadFrom: number | undefined,
) {
  const [last, setLast] = useState<Arrivals>()
  const known = last?.place === place ? last : undefined
  const begun = known ? nextArrivals(known, messages) : firstArrivals(place, messages, unreadFrom)
  const arrivals = loaded ? begun : known
  if (arrivals !== last) setLast(arrivals)
  return {
    arrivals: arrivals ?? NOTHING,
    onMentionSeen: useCallback((id: string) => setLast(current => current && withoutMention(current, id)), []),
  }
}

const NOTHING = firstArrivals(undefined, [])
