import { type ReactNode, useEffect, useEffectEvent } from 'react'
import type { PendingSends } from '../send-queue/use-chat-outbox.ts'
import type { ChatRoom } from './chat-room.ts'
import { useChatRoom } from './use-chat-room.ts'

type ChannelRoomProps = {
  /** A server, or `dm:<id>`. */
  readonly room: string
  /** The bare id of the open channel, thread or direct chat. */
  readonly channelId: string | undefined
  /** Something covers the conversation, so nobody reads it. */
  readonly hidden?: boolean
  readonly pendingSends: PendingSends
  readonly readOnView?: boolean
  readonly children: (room: ChatRoom) => ReactNode
}

/** Keeps a conversation open, and gives it to what draws it. */
export const ChannelRoom = ({
  room,
  channelId,
  hidden = false,
  pendingSends,
  readOnView,
  children,
}: ChannelRoomProps) => children(useChatRoom(room, channelId, hidden, pendingSends, readOnView))

type JumpToMessageProps = {
  readonly room: ChatRoom
  readonly channelId: string
  readonly to: { readonly id: string; readonly at?: number; readonly exact?: boolean }
  readonly onDone?: () => void
}

/** Moves an open conversation to a message, each time that another one is given. */
export function JumpToMessage({ room, channelId, to, onDone }: JumpToMessageProps) {
  const jump = useEffectEvent(() => {
    room.jump(channelId, to.id, to.at, to.exact)
    onDone?.()
  })
  useEffect(() => jump(), [channelId, to])
  return null
}
