import { useMemo } from 'react'
import { accountRecords } from '#modules/account/records.ts'
import { useAccounts } from '#src/places/directory/use-accounts.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'

export type BlockedPerson = { readonly id: string; readonly name: string; readonly display?: string }

const NOBODY: readonly never[] = []

/** Whom a person blocked. Somebody whose name isn't known yet is called by their id. */
export function useBlockedPeople(profileId: string | undefined): readonly BlockedPerson[] {
  const { data = NOBODY } = useRecordsView(accountRecords, 'listBlocked', profileId ? { id: profileId } : undefined)
  const accounts = useAccounts(useMemo(() => data.map(({ blockedId }) => blockedId), [data]))
  return useMemo(
    () =>
      data.map(({ blockedId: id }) => {
        const known = accounts.get(id)
        return { id, name: known?.name ?? id, ...(known?.displayName?.trim() && { display: known.displayName }) }
      }),
    [data, accounts],
  )
}
