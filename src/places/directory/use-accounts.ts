import { useMemo, useSyncExternalStore } from 'react'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { accountBook } from './account-book.ts'
import { type AccountsById, DELETED } from './direct-chat.ts'

type AccountLookup = {
  /** As far as they are known by now. */
  readonly accounts: AccountsById
  /** Nothing more is on its way. */
  readonly isSettled: boolean
  /** What somebody is called who isn't among them. Only an answer tells that their account is gone. */
  readonly missingName: string
}

/** The accounts with these ids, as they are now and as far as they are known. */
export const useAccounts = (ids: readonly string[]): AccountsById => useAccountLookup(ids).accounts

export function useAccountLookup(ids: readonly string[]): AccountLookup {
  const connection = useModulesConnection()
  const names = [...new Set(ids.filter(Boolean))].join(',')
  const lookup = useMemo(() => accountBook(connection).lookUp(names.split(',').filter(Boolean)), [connection, names])
  const { data = NOBODY, status } = useSyncExternalStore(lookup.subscribe, lookup.getSnapshot)
  return { accounts: data, isSettled: status !== 'loading', missingName: status === 'ready' ? DELETED : '…' }
}

const NOBODY: AccountsById = new Map()
