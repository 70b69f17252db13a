import type { Item } from '#modules/inbox/data.ts'
import type { Message } from '#modules/message/data.ts'
import type { Notice } from '#modules/read-state/data.ts'
import type { Server } from '#modules/server/data.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import type { ChatNativeDm } from '#src/places/directory/direct-chat.ts'
import { directChatName } from '#src/places/directory/direct-chat-look.ts'
import { placeLocalId, toPlaceId } from '#src/places/directory/place-id.ts'
import type { ServerChannel } from '#src/places/directory/use-all-channels.ts'
import type { DmNotices } from '#src/places/unread/dm-notices.ts'

/** A message with its place, as the inbox lists it. */
export type InboxRow = {
  readonly key: string
  readonly author: AvatarMember
  readonly at: number
  readonly text: string
  /** The place's name, where it is known. */
  readonly channel?: string
  readonly dm: boolean
}

/** What a row opens. Where only the message's place is known, it has to be found. */
export type InboxTarget =
  | {
      /** The server, or `dm:<id>`. */
      readonly room: string
      readonly channelId: string
      readonly thread?: string
      readonly message?: { readonly id: string; readonly at: number }
    }
  | { readonly placeId: string; readonly messageId: string }

type AuthorLook = (id: string, name: string) => AvatarMember
const UNKNOWN_CHAT = 'Direct message'

const chatName = (chats: readonly ChatNativeDm[], room: string): string => {
  const chat = chats.find(({ id }) => `dm:${id}` === room)
  return chat ? directChatName(chat) : UNKNOWN_CHAT
}

type MentionSources = {
  readonly notices: readonly Notice[]
  /** Those that no notice tells of any more. */
  readonly messages: ReadonlyMap<string, Pick<Message, 'authorName'>>
  readonly channels: readonly ServerChannel[]
  readonly chats: readonly ChatNativeDm[]
  readonly authorOf: AuthorLook
}

/** The mentions that no notice tells of any more, by their places. */
export function unnoticedMentions(items: readonly Item[], notices: readonly Notice[]) {
  const noticed = new Set(notices.map(({ messageId }) => messageId))
  const mentions = items.filter(({ kind, thingId }) => kind === 'mention' && !noticed.has(thingId))
  const byPlace = Map.groupBy(mentions, ({ placeId }) => placeId)
  return Array.from(byPlace, ([placeId, there]) => ({
    placeId: toPlaceId(placeId),
    ids: there.map(({ thingId }) => thingId),
  }))
}

/** Messages that mention the person, with what each opens. */
export function mentionRows(items: readonly Item[], { notices, messages, channels, chats, authorOf }: MentionSources) {
  return items.flatMap(
    ({ kind, key, placeId, parentId, thingId, title, at }): (InboxRow & { readonly target: InboxTarget })[] => {
      if (kind !== 'mention') return []
      const id = placeLocalId(placeId)
      const channelId = parentId ?? id
      const dm = placeId.startsWith('dm:')
      const channel = dm ? undefined : channels.find(({ _id }) => _id === channelId)
      const notice = notices.find(({ messageId }) => messageId === thingId)
      const time = Date.parse(at)
      const room = dm ? placeId : channel?.server_id
      const message = { id: thingId, at: time }
      return [
        {
          key,
          author: authorOf('', notice?.authorName || messages.get(thingId)?.authorName || 'Mention'),
          at: time,
          text: notice?.text ?? title,
          dm,
          ...(dm && { channel: chatName(chats, placeId) }),
          ...(channel && { channel: `${channel.name} · ${channel.server_name}` }),
          target: room
            ? { room, channelId, ...(parentId !== undefined && { thread: id }), message }
            : { placeId, messageId: thingId },
        },
      ]
    },
  )
}

type UnreadSources = {
  readonly servers: readonly Pick<Server, 'id' | 'name'>[]
  readonly chats: readonly ChatNativeDm[]
  readonly authorOf: AuthorLook
}

/** Servers and direct chats with something unread, each with its latest message; the newest first. */
export function unreadRows({ rooms, latest }: DmNotices, { servers, chats, authorOf }: UnreadSources) {
  return rooms
    .flatMap((room): (InboxRow & { readonly target: InboxTarget })[] => {
      const line = latest[room]
      const dm = room.startsWith('dm:')
      const name = dm ? chatName(chats, room) : servers.find(({ id }) => id === room)?.name
      if (!line || !name) return []
      const { author_id, author, at, text, channel, channel_id: channelId, thread } = line
      return [
        {
          key: room,
          author: authorOf(author_id, author),
          at,
          text,
          dm,
          channel: channel === null ? name : `${channel} · ${name}`,
          target: { room, channelId, ...(thread !== undefined && { thread }) },
        },
      ]
    })
    .toSorted((one, other) => other.at - one.at)
}
