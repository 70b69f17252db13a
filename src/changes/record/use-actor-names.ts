import { useCallback } from 'react'
import { useAccounts } from '#src/places/directory/use-accounts.ts'
import type { TrunkChange } from './use-server-trunk.ts'

/** Who landed the changes, and who looks after what went wrong with them. */
export const actorsOf = (changes: readonly TrunkChange[]): readonly string[] =>
  changes.flatMap(({ change: { landedBy, incident } }) => [landedBy, ...(incident ? [incident.claimedBy] : [])])

/** Names people as well as bots. Whom nobody knows is called by their id. */
export function useActorNames(ids: readonly string[], botNameOf: (id: string) => string) {
  const accounts = useAccounts(ids)
  return useCallback(
    (id: string) => {
      const account = accounts.get(id)
      return account ? account.displayName || account.name : botNameOf(id)
    },
    [accounts, botNameOf],
  )
}
