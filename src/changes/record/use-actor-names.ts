import { useCallback } from 'react'
import { useNames } from '#src/places/directory/use-names.ts'
import type { TrunkChange } from './use-server-trunk.ts'

/** Who landed the changes, and who looks after what went wrong with them. */
export const actorsOf = (changes: readonly TrunkChange[]): readonly string[] =>
  changes.flatMap(({ change: { landedBy, incident } }) => [
    landedBy,
    ...(incident ? [incident.botId ?? incident.claimedBy] : []),
  ])

/** Names people as well as bots. Who is neither has deleted their account; a model that reviewed a change has none. */
export function useActorNames(ids: readonly string[], botNameOf: (id: string) => string) {
  const nameOf = useNames(ids)
  return useCallback(
    (id: string) => {
      const bot = botNameOf(id)
      return bot === id ? nameOf(id) : bot
    },
    [nameOf, botNameOf],
  )
}
