import { inboxRecords } from '#modules/inbox/records.ts'
import { readStateRecords } from '#modules/read-state/records.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'

/** How many items of the inbox wait for the signed-in person, once that is known. */
export const useAttentionCount = (): number | undefined => useRecordsView(inboxRecords, 'count', {}).data?.open

/** Whether the inbox has something to tell: that somebody named the person, or that something waits for them. */
export function useInboxIndicator(): { readonly mentioned: boolean; readonly attention: boolean } {
  const { data } = useRecordsView(readStateRecords, 'mine', { limit: 100 })
  return {
    mentioned: data?.items.some(({ mentions }) => mentions > 0) ?? false,
    attention: (useAttentionCount() ?? 0) > 0,
  }
}
