import { inboxRecords } from '#modules/inbox/records.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import { useUnreadPlaces } from './use-unread-places.ts'

/** How many items of the inbox wait for the signed-in person, once that is known. */
export const useInboxOpenCount = (): number | undefined => useRecordsView(inboxRecords, 'count', {}).data?.open

/** Whether the inbox has something to tell: that somebody named the person, or that something waits for them. */
export function useInboxSignal(): { readonly mentioned: boolean; readonly attention: boolean } {
  const { data } = useUnreadPlaces()
  return {
    mentioned: data?.items.some(({ mentions }) => mentions > 0) ?? false,
    attention: (useInboxOpenCount() ?? 0) > 0,
  }
}
