import type { ReactNode } from 'react'
import type { ChatNativeChannel } from '#src/places/directory/chat-channel.ts'

/** A channel as the list shows it. */
export type ChannelRow = ChatNativeChannel & {
  readonly id: string
  /** Voice channels have none: they are joined. */
  readonly href?: string
  readonly unread?: boolean
  readonly muted?: boolean
  /** The items of its context menu. */
  readonly menu?: ReactNode
  /** Who is in the voice channel; absent while nobody is. */
  readonly inVoice?: ReactNode
  /** How many people fit into the voice channel. */
  readonly limit?: { readonly count: number; readonly max: number }
}
