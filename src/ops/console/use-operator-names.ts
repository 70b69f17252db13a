import { useMemo } from 'react'
import { useAccounts } from '#src/places/directory/use-accounts.ts'
import type { OpsData } from './ops-data.ts'

export type OperatorName = (userId: string) => string

/** Names who changed a flag or helped a customer. They needn't be among the customers that the console has loaded. */
export function useOperatorNames(data: OpsData | undefined): OperatorName {
  const ids = useMemo(
    () => data && [...data.flags.map(({ updatedBy }) => updatedBy), ...data.audit.map(({ actorId }) => actorId)],
    [data],
  )
  const accounts = useAccounts(ids ?? [])
  return id => {
    const account = accounts.get(id)
    return account?.displayName || account?.name || id
  }
}
