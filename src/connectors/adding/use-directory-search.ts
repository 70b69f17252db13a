import { useEffect, useRef, useState } from 'react'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import type { ConnectorAdding, DirectoryListing } from '../connector-source.ts'

const TYPING_PAUSE_MS = 250

/** Searches for what is typed, at first for nothing. The last results stay until others are there. */
export function useDirectorySearch(onSearch: ConnectorAdding['onSearch']) {
  const { search } = useSteady({ search: onSearch })
  const [query, setQuery] = useState('')
  const [results, setResults] = useState<readonly DirectoryListing[]>()
  const [error, setError] = useState('')
  const isFirst = useRef(true)

  useEffect(() => {
    let isLatest = true
    async function ask() {
      isFirst.current = false
      try {
        const found = await search(query)
        if (isLatest) setResults(found)
      } catch (failure) {
        if (!isLatest) return
        setResults([])
        setError(failureMessage(failure, 'Something went wrong. Try again.'))
      }
    }
    const timer = setTimeout(() => void ask(), isFirst.current ? 0 : TYPING_PAUSE_MS)
    return () => {
      isLatest = false
      clearTimeout(timer)
    }
  }, [query, search])

  const change = (text: string) => {
    setQuery(text)
    setError('')
  }
  return { query, results, error, change }
}

export type DirectorySearchState = ReturnType<typeof useDirectorySearch>
