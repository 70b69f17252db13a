import { useState } from 'react'
import type { SearchQuery, SearchState } from './workspace-state.ts'

/** The last search of messages. It belongs to the place where it was asked, and shuts when the person leaves that. */
export function useSearch(place: string, isCovered: boolean) {
  const [last, setLast] = useState<SearchState | null>(null)
  const isAway = last !== null && !last.shut && (last.place !== place || isCovered)
  if (isAway) setLast({ ...last, shut: true })

  const setSearch = (asked: SearchQuery | null) =>
    setLast(before => {
      if (!asked) return before && { ...before, shut: true }
      const isSame = before?.place === place && before.room === asked.room && before.query === asked.query
      return isSame ? { ...before, shut: false } : { ...asked, place, paging: { number: 0 }, shut: false }
    })
  const setPaging = (paging: SearchState['paging']) => setLast(before => before && { ...before, paging })
  return { search: last?.place === place ? last : null, setSearch, setPaging }
}
