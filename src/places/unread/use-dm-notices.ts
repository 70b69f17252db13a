import { useMemo } from 'react'
import { readStateRecords } from '#modules/read-state/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { type DirectoryQuery, refetchAll } from '../directory/directory-query.ts'
import { useAllChannels } from '../directory/use-all-channels.ts'
import { type DmNotices, summarizeUnread } from './dm-notices.ts'
import { useUnreadPlaces } from './use-unread-places.ts'

export function useDmNotices(): DirectoryQuery<DmNotices> {
  const mine = useUnreadPlaces()
  const notices = useNativeView(readStateRecords, 'notices', {})
  const channels = useAllChannels()
  const data = useMemo(
    () => mine.data && summarizeUnread(mine.data.items, notices.data?.items ?? [], channels.data ?? []),
    [mine.data, notices.data, channels.data],
  )
  return {
    data,
    error: mine.error,
    fetching: mine.status === 'loading',
    refetch: refetchAll(mine, notices, { refresh: channels.refetch }),
  }
}
