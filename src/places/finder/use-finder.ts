import { useState } from 'react'
import { findIn, type FinderSection } from './finder-sections.tsx'

/** Holds what is typed. The best match is highlighted until the person moves on. */
export function useFinder() {
  const [query, setQuery] = useState('')
  const [highlighted, setHighlighted] = useState<string | null>(null)
  const search = (next: string) => {
    setQuery(next)
    setHighlighted(null)
  }
  return {
    query,
    search,
    /** What fits, with the properties of a palette that has nothing left to filter. */
    find: (all: readonly FinderSection[]) => {
      const sections = findIn(all, query)
      const entries = sections.flatMap(section => section.entries)
      const isListed = entries.some(({ value }) => value === highlighted)
      const palette = {
        query,
        onQueryChange: search,
        value: isListed ? highlighted : (entries[0]?.value ?? null),
        onValueChange: setHighlighted,
        filter: false,
        autoHighlight: false,
      } as const
      return { sections, palette }
    },
  }
}
