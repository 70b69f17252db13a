import { useMemo } from 'react'
import { isRecord } from '#core/json-schema.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { channel } from '#modules/channel/contract.ts'
import { ChannelThread } from '#modules/channel/data.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { callContract, currentProfileId, message } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { isUnavailable } from '#src/places/directory/server-load-state.ts'
import { useAsyncQuery } from '#src/places/directory/use-async-query.ts'
import { useTopicNews } from '#src/places/directory/use-topic-news.ts'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import { markText, parseMark } from '#src/places/marks/stored-mark.ts'
import { asError } from '#src/records/record-errors.ts'
import { type ChatNativeMessage, toChatNativeMessage } from './chat-message.ts'
import { useLastAnswer } from '#src/lib/use-last-answer.ts'
import { mayManageMessages } from './use-pins.ts'

export type ThreadInfo = {
  readonly id: string
  readonly serverId: string
  /** The channel that it belongs to. */
  readonly parentId: string
  readonly name: string
  readonly archived: boolean
  readonly mark?: PlaceMark
  /** The person may archive it and change its mark. */
  readonly manage: boolean
  readonly starterId: string
  /** The message that it began with, unless that was deleted. */
  readonly starter?: ChatNativeMessage
}

/** What is known of a thread. Null: no channel of the server has it. */
export function useThreadInfo(room: string, threadId: string) {
  const { client } = useModulesConnection()
  const userId = currentProfileId()
  const isInServer = !room.startsWith('dm:')
  const channels = useNativeView(channelRecords, 'list', isInServer ? { serverId: room, includeArchived: true } : null)
  const ids = useMemo(() => channels.data?.items.map(({ id }) => id), [channels.data])

  const key = ids && `thread-info:${room}:${threadId}:${ids.join(',')}`
  const { data, refetch } = useAsyncQuery(key, () => readThread(client, room, threadId, ids ?? [], userId))

  // One failure doesn't close a thread that is open.
  const info = useLastAnswer(data, threadId)

  useTopicNews(isInServer ? [`servers:${room}:channels`] : [], ['threadChanged'], payload => {
    const changed = ChannelThread.safeParse(payload).data
    if (!info || changed?.id !== threadId) return
    // Every message in it is told too.
    const isOther = changed.name !== info.name || changed.archived !== info.archived
    if (isOther || markText(parseMark(changed.mark)) !== markText(info.mark)) refetch()
  })
  const beside = info ? [`places:channel:${info.parentId}:messages`] : []
  useTopicNews(beside, ['edited', 'removed', 'restored'], payload => {
    if (isRecord(payload) && payload.id === info?.starterId) refetch()
  })
  return { info, refetch }
}

async function readThread(
  client: ModuleClient,
  serverId: string,
  threadId: string,
  parentIds: readonly string[],
  userId: string | undefined,
): Promise<ThreadInfo | null> {
  const lists = await Promise.allSettled(
    parentIds.map(parentId =>
      callContract(client, channel, 'listThreads', { serverId, parentId, includeArchived: true }),
    ),
  )
  const thread = lists
    .flatMap(list => (list.status === 'fulfilled' ? list.value.items : []))
    .find(({ id }) => id === threadId)
  if (!thread) {
    // Only when every channel has answered is it known that none has the thread.
    const failure = lists.find(list => list.status === 'rejected' && !isUnavailable(asError(list.reason)))
    if (failure?.status === 'rejected') throw failure.reason
    return null
  }
  const { parentId, messageId, name, archived, createdBy } = thread
  const [starter, canManage] = await Promise.all([
    callContract(client, message, 'get', { id: messageId, placeId: `channel:${parentId}` }).catch(() => undefined),
    mayManageMessages(client, serverId, userId),
  ])
  const mark = parseMark(thread.mark)
  return {
    id: threadId,
    serverId,
    parentId,
    name,
    archived,
    ...(mark && { mark }),
    manage: canManage || createdBy === userId,
    starterId: messageId,
    ...(starter && { starter: toChatNativeMessage(starter, { viewerId: userId }) }),
  }
}
