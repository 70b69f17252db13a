import { isRecord } from '#core/json-schema.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { channel } from '#modules/channel/contract.ts'
import { ChannelThread } from '#modules/channel/data.ts'
import { callContract, currentProfileId, message } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { isUnavailable } from '#src/places/directory/server-load-state.ts'
import { useAsyncQuery } from '#src/records/use-async-query.ts'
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

/** What is known of a thread. Null: its channel doesn't have it. */
export function useThreadInfo(room: string, channelId: string, threadId: string) {
  const { client } = useModulesConnection()
  const userId = currentProfileId()
  const isInServer = !room.startsWith('dm:')
  const key = isInServer ? `thread-info:${room}:${channelId}:${threadId}` : undefined
  const { data, refetch } = useAsyncQuery(key, () => readThread(client, room, channelId, threadId, userId))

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
  parentId: string,
  threadId: string,
  userId: string | undefined,
): Promise<ThreadInfo | null> {
  const input = { serverId, parentId, includeArchived: true }
  const { items } = await callContract(client, channel, 'listThreads', input).catch((error: unknown) => {
    if (isUnavailable(asError(error))) return { items: [] }
    throw error
  })
  const thread = items.find(({ id }) => id === threadId)
  if (!thread) return null
  const { messageId, name, archived, createdBy } = thread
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
