import { useCallback } from 'react'
import { shownName, toChatNativePerson } from '#src/people/looks/chat-person.ts'
import { DELETED } from './direct-chat.ts'
import { useAccountLookup } from './use-accounts.ts'

/** What people are called, also those whose account is gone. Nothing until it is known. */
export function useNames(ids: readonly string[]): (id: string) => string | undefined {
  const { accounts, isSettled } = useAccountLookup(ids)
  return useCallback(
    id => {
      const account = accounts.get(id)
      return account ? shownName(toChatNativePerson(account)) : isSettled ? DELETED : undefined
    },
    [accounts, isSettled],
  )
}
