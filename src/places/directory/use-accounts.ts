import { useMemo } from 'react'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { viewId } from '#core/stable-json.ts'
import { account } from '#modules/account/contract.ts'
import { Account } from '#modules/account/data.ts'
import { callContract } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import type { AccountsById } from './direct-chat.ts'
import { useAsyncQuery } from './use-async-query.ts'

/** The most that one call answers. */
const BATCH = 200

/** The accounts with these ids, as far as they are known by now. */
export const useAccounts = (ids: readonly string[]): AccountsById => useAccountLookup(ids).accounts

export function useAccountLookup(ids: readonly string[]) {
  const { client, persistence } = useModulesConnection()
  const names = [...new Set(ids.filter(Boolean))].sort().join(',')
  const wanted = useMemo(() => names.split(',').filter(Boolean), [names])
  const { data, fetching } = useAsyncQuery(names ? `accounts:${names}` : undefined, async signal => {
    const accounts = await lookUpAccounts(client, wanted, signal)
    void remember(persistence, accounts)
    return new Map(accounts.map(found => [found.id, found]))
  })
  return useMemo(() => {
    const accounts = data ?? remembered(persistence, wanted)
    return { accounts, isSettled: !fetching || accounts.size === wanted.length }
  }, [data, fetching, persistence, wanted])
}

/** In the order of the ids, without those that nobody has. */
export async function lookUpAccounts(
  client: ModuleClient,
  ids: readonly string[],
  signal?: AbortSignal,
): Promise<Account[]> {
  const accounts: Account[] = []
  for (let start = 0; start < ids.length; start += BATCH) {
    signal?.throwIfAborted()
    accounts.push(...(await callContract(client, account, 'lookupMany', { ids: ids.slice(start, start + BATCH) })))
  }
  return accounts
}

const accountView = (id: string) => viewId(account.name, 'get', { id })

/** Names and faces are there at once the next time, also after a restart. */
const remember = (store: LiveRecordsStore, accounts: readonly Account[]) =>
  store
    .setViews(accounts.map(data => ({ id: accountView(data.id), data })))
    .catch((error: unknown) => console.error('Accounts weren’t stored', error))

const remembered = (store: LiveRecordsStore, ids: readonly string[]): AccountsById =>
  new Map(
    ids.flatMap(id => {
      const known = Account.safeParse(store.getCachedView(accountView(id))?.data).data
      return known ? [[id, known]] : []
    }),
  )
