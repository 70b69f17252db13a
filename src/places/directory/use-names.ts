import { useCallback, useMemo } from 'react'
import { shownName, toChatNativePerson } from '#src/people/looks/chat-person.ts'
import { useAccountLookup } from './use-accounts.ts'

/** What people are called, also those whose account is gone. Whoever isn't among the ids is called by theirs. */
export function useNames(ids: readonly string[]): (id: string) => string {
  const { accounts, missingName } = useAccountLookup(ids)
  const joined = ids.join(',')
  const asked = useMemo(() => new Set(joined.split(',')), [joined])
  return useCallback(
    id => {
      const account = accounts.get(id)
      if (account) return shownName(toChatNativePerson(account))
      return asked.has(id) ? missingName : id
    },
    [accounts, missingName, asked],
  )
}
