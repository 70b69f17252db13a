import { useMemo } from 'react'
import type { ChannelThread } from '#modules/channel/data.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { callContract, currentProfileId, message } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { type DirectoryQuery, refetchAll } from '#src/places/directory/directory-query.ts'
import { leaveOut } from '#src/places/directory/server-load-state.ts'
import { useAccounts } from '#src/places/directory/use-accounts.ts'
import { useAsyncQuery } from '#src/places/directory/use-async-query.ts'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import { parseMark } from '#src/places/marks/stored-mark.ts'
import { type ChatNativeMessage, toChatNativeMessage } from './chat-message.ts'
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

/** The threads of a channel, in the backend's order. */
export function useChannelThreads(channelId: string): DirectoryQuery<readonly ThreadSummary[]> {
  const { client } = useModulesConnection()
  const viewerId = currentProfileId()
  const home = useNativeView(channelRecords, 'get', { id: channelId })
  const serverId = home.data?.serverId
  const listed = serverId === undefined ? undefined : { serverId, parentId: channelId, includeArchived: true }
  const list = useNativeView(channelRecords, 'listThreads', listed)
  const threads = list.data?.items
  const unreadIds = useUnreadIds()

  // With their order alone nothing has to be read again.
  const pairs = threads
    ?.map(({ id, messageId }) => `${id}:${messageId}`)
    .toSorted()
    .join(',')
  const key = pairs === undefined ? undefined : `thread-starters:${channelId}:${pairs}`
  const { data: starters, ...starting } = useAsyncQuery(key, async () => {
    const placeId = `channel:${channelId}`
    const read = (threads ?? []).map(({ messageId }) =>
      callContract(client, message, 'get', { id: messageId, placeId }).catch(leaveOut),
    )
    return (await Promise.all(read)).filter(found => found !== undefined)
  })
  const accounts = useAccounts(useMemo(() => starters?.map(({ author }) => author.id) ?? [], [starters]))
  const data = useMemo(() => {
    if (!threads || !starters) return undefined
    const starterOf = new Map(starters.map(found => [found.id, toChatNativeMessage(found, { viewerId, accounts })]))
    return threads.map(thread => toSummary(thread, unreadIds.has(thread.id), starterOf.get(thread.messageId)))
  }, [threads, unreadIds, starters, viewerId, accounts])
  const error = home.error ?? list.error ?? starting.error
  return {
    data,
    error,
    fetching: !data && !error,
    refetch: async () => {
      starting.refetch()
      await refetchAll(home, list)()
    },
  }
}

/** The threads of a forum that carry all of the tags. */
export function useForumPosts(channelId: string, tags: readonly string[], count: number) {
  const { data: threads, ...query } = useChannelThreads(channelId)
  const data = useMemo(() => {
    if (!threads) return undefined
    const matching = threads.filter(thread => tags.every(tag => thread.tags.includes(tag)))
    return { posts: matching.slice(0, count), done: matching.length <= count }
  }, [threads, tags, count])
  return { ...query, data }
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
