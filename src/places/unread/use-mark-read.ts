import { useMemo } from 'react'
import type { ChatPlaceId } from '#modules/fields.ts'
import { readStateRecords } from '#modules/read-state/records.ts'
import type { CommandOptions } from '#src/records/commands/commands.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { EVERYWHERE } from './use-unread-places.ts'

/**
 * Marks a place read up to a time, or else up to what is known to be unread there now. The mark may arrive much later,
 * when more has been said that nobody has seen.
 */
export function useMarkRead() {
  const { commands, views } = useRecords(readStateRecords)
  return useMemo(() => {
    const unread = views.mine(EVERYWHERE)
    return (placeId: ChatPlaceId, through?: string, options?: CommandOptions) => {
      const known = unread.getSnapshot().data?.items.find(entry => entry.placeId === placeId)
      return commands.markRead({ placeId, through: through ?? known?.latestAt ?? new Date().toISOString() }, options)
    }
  }, [commands, views])
}
