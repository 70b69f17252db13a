import { useCallback } from 'react'
import { shownName, toChatNativePerson } from '#src/people/looks/chat-person.ts'
import { useAccountLookup } from './use-accounts.ts'

/** What people are called, also those whose account is gone. */
export function useNames(ids: readonly string[]): (id: string) => string {
  const { accounts, missingName } = useAccountLookup(ids)
  return useCallback(
    id => {
      const account = accounts.get(id)
      return account ? shownName(toChatNativePerson(account)) : missingName
    },
    [accounts, missingName],
  )
}
