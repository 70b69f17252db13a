import { useMemo } from 'react'
import type { ChannelThread } from '#modules/channel/data.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { type DirectoryQuery, refetchAll } from '#src/places/directory/directory-query.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { useAccounts } from '#src/places/directory/use-accounts.ts'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import { parseMark } from '#src/places/marks/stored-mark.ts'
import { type ChatNativeMessage, toChatNativeMessage } from './chat-message.ts'
import { useMessages } from './use-messages.ts'
import { useUnreadIds } from './use-unread-ids.ts'

/** A channel's thread in a list. Times are milliseconds. */
export type ThreadSummary = {
  readonly id: string
  readonly name: string
  /** How many messages it has. */
  readonly count: number
  readonly created_at: number
  readonly last_at?: number
  readonly archived: boolean
  readonly unread: boolean
  readonly tags: readonly string[]
  readonly mark?: PlaceMark
  /** The message that it began with. */
  readonly starter?: ChatNativeMessage
}

type Threads = readonly ChannelThread[]

/** The threads of a channel, in the backend's order. */
export const useChannelThreads = (channelId: string) => useSummaries(channelId, useThreadList(channelId))

/** The threads of a forum that carry all of the tags. Only of those that it shows are the first messages read. */
export function useForumPosts(channelId: string, tags: readonly string[], count: number) {
  const list = useThreadList(channelId)
  const matching = useMemo(
    () => list.threads?.filter(({ tags: own = [] }) => tags.every(tag => own.includes(tag))),
    [list.threads, tags],
  )
  const threads = useMemo(() => matching?.slice(0, count), [matching, count])
  const { data: posts, ...query } = useSummaries(channelId, { ...list, threads })
  const isWhole = posts !== undefined && !query.fetching
  const done = matching !== undefined && matching.length <= count
  return { ...query, data: useMemo(() => (isWhole ? { posts, done } : undefined), [isWhole, posts, done]) }
}

function useThreadList(channelId: string) {
  const home = useNativeView(channelRecords, 'get', { id: channelId })
  const serverId = home.data?.serverId
  const listed = serverId === undefined ? undefined : { serverId, parentId: channelId, includeArchived: true }
  const list = useNativeView(channelRecords, 'listThreads', listed)
  return { threads: list.data?.items, error: home.error ?? list.error, refresh: refetchAll(home, list) }
}

function useSummaries(
  channelId: string,
  { threads, ...list }: Omit<ReturnType<typeof useThreadList>, 'threads'> & { readonly threads: Threads | undefined },
): DirectoryQuery<readonly ThreadSummary[]> {
  const viewerId = currentProfileId()
  const unreadIds = useUnreadIds()
  const wanted = useMemo(
    () => (threads ? [{ placeId: toPlaceId(channelId), ids: threads.map(({ messageId }) => messageId) }] : []),
    [channelId, threads],
  )
  const starters = useMessages(wanted)
  const { messages, isLoading } = starters
  const accounts = useAccounts(
    useMemo(() => Array.from(messages?.values() ?? [], ({ author }) => author.id), [messages]),
  )
  const error = list.error ?? starters.error
  const data = useMemo(() => {
    if (!threads || !messages) return undefined
    return threads.map(thread => {
      const starter = messages.get(thread.messageId)
      const shown = starter && toChatNativeMessage(starter, { viewerId, accounts })
      return toSummary(thread, unreadIds.has(thread.id), shown)
    })
  }, [threads, unreadIds, messages, viewerId, accounts])
  return { data, error, fetching: isLoading || (!data && !error), refetch: refetchAll(list, starters) }
}

function toSummary(thread: ChannelThread, unread: boolean, starter: ChatNativeMessage | undefined): ThreadSummary {
  const { id, name, count, createdAt, lastAt, archived, tags = [] } = thread
  const mark = parseMark(thread.mark)
  return {
    id,
    name,
    count,
    created_at: Date.parse(createdAt),
    ...(lastAt && { last_at: Date.parse(lastAt) }),
    archived,
    unread,
    tags,
    ...(mark && { mark }),
    ...(starter && { starter }),
  }
}
