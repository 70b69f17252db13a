import { useState } from 'react'
import type { FollowSearch, SearchQuery, SearchState } from './workspace-state.ts'

type Kept = SearchState & {
  /** The person is on the way to the place. */
  readonly isAwaited?: boolean
}

/** The last search of messages. It belongs to the place where it was asked, and shuts when the person leaves that. */
export function useSearch(place: string, isCovered: boolean) {
  const [last, setLast] = useState<Kept | null>(null)
  const isHere = last?.place === place
  if (last?.isAwaited && isHere) setLast({ ...last, isAwaited: false })
  else if (last && !last.shut && (isCovered || !(isHere || last.isAwaited))) setLast({ ...last, shut: true })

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
