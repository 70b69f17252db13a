import { useState } from 'react'
import type { FollowSearch, OpenThread, SearchQuery, SearchState } from './workspace-state.ts'

type Kept = SearchState & {
  /** The person is on the way to the place. */
  readonly isAwaited?: boolean
}

/**
 * The last search of messages. It belongs to the place where it was asked, and shuts when the person leaves that or opens
 * a thread, which stands in the same place.
 */
export function useSearch(place: string, isCovered: boolean, thread: OpenThread | null) {
  const [last, setLast] = useState<Kept | null>(null)
  const [lastThread, setLastThread] = useState(thread)
  const isHere = last?.place === place
  const hasOpenedThread = thread !== null && thread !== lastThread
  if (thread !== lastThread) setLastThread(thread)
  if (last?.isAwaited && isHere) setLast({ ...last, isAwaited: false })
  else if (last && !last.shut && (isCovered || hasOpenedThread || !(isHere || last.isAwaited)))
    setLast({ ...last, shut: true })

  const setSearch = (asked: SearchQuery | null) =>
    setLast(before => {
      if (!asked) return before && { ...before, shut: true }
      const isSame = before?.place === place && before.room === asked.room && before.query === asked.query
      return isSame ? { ...before, shut: false } : { ...asked, place, paging: { number: 0 }, shut: false }
    })
  const setSearchPaging = (paging: SearchState['paging']) => setLast(before => before && { ...before, paging })
  /** Takes the results along to the place of one that was opened. */
  const followSearch: FollowSearch = ({ place: to, picked, shut }) =>
    setLast(
      before => before && { ...before, place: to, paging: { ...before.paging, picked }, shut, isAwaited: to !== place },
    )
  return { search: isHere ? last : null, setSearch, setSearchPaging, followSearch }
}
