import type { Entry, Notice } from '#modules/read-state/data.ts'
import type { ServerChannel } from '../directory/use-all-channels.ts'
import { placeLocalId } from '../directory/place-id.ts'

/** What was said last where something is unread. */
export type LatestUnread = {
  readonly channel_id: string
  /** Of the channel, in which it was said. */
  readonly thread?: string
  /** The channel's name; null in a direct chat. */
  readonly channel: string | null
  readonly author_id: ''
  readonly author: string
  readonly text: string
  /** Milliseconds. */
  readonly at: number
}

/** Where something is unread. Channels, threads and direct chats are named by their bare ids. */
export type DmNotices = {
  /** Direct chats as `dm:<id>`, and servers. */
  readonly rooms: readonly string[]
  readonly channels: readonly string[]
  readonly all: readonly string[]
  readonly mentioned: readonly string[]
  /** By room. */
  readonly latest: Readonly<Record<string, LatestUnread>>
}

export function summarizeUnread(
  entries: readonly Entry[],
  notices: readonly Notice[],
  allChannels: readonly ServerChannel[],
): DmNotices {
  const noticeOf = new Map(notices.map(notice => [notice.placeId, notice]))
  const channelOf = new Map(allChannels.map(channel => [channel._id, channel]))
  const [rooms, channels, all, mentioned] = [new Set<string>(), new Set<string>(), new Set<string>(), new Set<string>()]
  const latest: Record<string, LatestUnread> = {}

  for (const { placeId, parentId, unread, mentions, latestAt } of entries) {
    if (unread === 0 && mentions === 0) continue
    const id = placeLocalId(placeId)
    const isDm = placeId.startsWith('dm:')
    const channel = isDm ? undefined : channelOf.get(parentId ?? id)
    // Of a thread only what is meant for the person marks its server.
    const isForAll = parentId === undefined || mentions > 0
    const room = isDm ? placeId : isForAll && channel?.server_id

    all.add(id)
    if (mentions > 0) mentioned.add(id)
    if (!isDm) channels.add(id)
    if (!room) continue
    rooms.add(room)
    const notice = noticeOf.get(placeId)
    const at = Date.parse(notice?.at ?? latestAt)
    if (at <= (latest[room]?.at ?? -1)) continue
    const author = notice?.authorName || 'Someone'
    latest[room] = {
      channel_id: parentId ?? id,
      ...(parentId !== undefined && { thread: id }),
      channel: channel?.name ?? null,
      author_id: '',
      author,
      text: notice?.text ?? '',
      at,
    }
  }
  return { rooms: [...rooms], channels: [...channels], all: [...all], mentioned: [...mentioned], latest }
}
