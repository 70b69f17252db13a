import { useCallback } from 'react'
import { shownName, toChatNativePerson } from '#src/people/looks/chat-person.ts'
import { useAccountLookup } from './use-accounts.ts'

/** What people are called, also those whose account is gone. Whoever isn't among the ids is called by theirs. */
export function useNames(ids: readonly string[]): (id: string) => string {
  const { accounts, missingName } = useAccountLookup(ids)
  const asked = ids.join(',')
  return useCallback(
    id => {
      const account = accounts.get(id)
      if (account) return shownName(toChatNativePerson(account))
      return asked.split(',').includes(id) ? missingName : id
    },
    [accounts, missingName, asked],
  )
}
