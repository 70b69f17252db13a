import type { Embed } from '#modules/message/data.ts'
import type { z } from '#core/zod.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import type { BotReply } from '#modules/message/bot-reply.ts'
import type { OverPlan } from '../bot-steps/usage-notice.tsx'
import type { MessageGif } from '../gifs/message-gif.ts'
import type { PollView } from '../message-parts/poll-view.ts'
import type { TimelineRecord } from '../timeline/timeline-record.ts'

/** One entry of a conversation as its row reads it. Times are epoch milliseconds. */
export type RowMessage = {
  readonly id: string
  /** Stays the same while a message that is being sent becomes a stored one. */
  readonly rowKey?: string
  /** Missing once the message is stored. */
  readonly outgoing?: 'sending' | 'failed'
  /** Why it didn't go out. */
  readonly problem?: string
  readonly author: AvatarMember
  /** Empty for a coordinator's or a thread's reply. */
  readonly authorId: string
  readonly at: number
  readonly text: string
  readonly edited?: boolean
  readonly mine?: boolean
  /** It arrived while the place was open. */
  readonly live?: boolean
  /** Messages from before it have yet to be read. */
  readonly isAfterGap?: boolean
  readonly reply?: BotReply
  readonly overPlan?: OverPlan
  readonly files?: readonly MessageFile[]
  readonly gif?: MessageGif
  readonly poll?: PollView
  readonly forwarded?: ForwardedCopy
  readonly embeds?: readonly z.output<typeof Embed>[]
  readonly replyTo?: AnsweredMessage
  readonly reactions?: readonly MessageReaction[]
  readonly pinned?: boolean
  readonly thread?: StartedThread
  readonly mentionsMe?: boolean
  // One of these makes the entry a line that the place writes about itself.
  readonly joined?: boolean
  readonly mod?: ModerationLine
  readonly pin?: PinLine
  readonly record?: TimelineRecord
  readonly event?: BotEvent
}

export type MessageFile = {
  readonly url: string
  readonly name: string
  /** Its MIME type. */
  readonly type: string
  /** In bytes, where it is known. */
  readonly size?: number
  readonly width?: number
  readonly height?: number
}

export type MessageReaction = {
  /** A standard emoji, or the `:name:` of one of the server's own. */
  readonly emoji: string
  readonly count: number
  readonly mine: boolean
  readonly names: readonly string[]
}

export type ForwardedCopy = {
  readonly author: string
  readonly text: string
  readonly gif?: MessageGif
  readonly files: readonly string[]
  /** The place it was said in. */
  readonly from?: string
  readonly at: number
}

type AnsweredMessage = {
  readonly id: string
  readonly author: string
  readonly text: string
  /** How many. */
  readonly files: number
  readonly at?: number
  /** It was deleted or can't be seen. */
  readonly gone?: boolean
}

/** A thread that began with the message. */
export type StartedThread = {
  readonly id: string
  readonly name: string
  readonly count: number
  readonly last_at?: number
  readonly latest?: { readonly author: AvatarMember; readonly at: number; readonly text: string }
  readonly unread: boolean
  readonly archived: boolean
}

export type PinLine = { readonly by: string; readonly messageId: string; readonly at?: number }

export type ModerationLine = {
  readonly by: string
  readonly target: string
  /** `kicked`, `banned`, `timeout`, `untimeout`, `unbanned` or `role`; any other means a deleted message. */
  readonly action: string
  readonly minutes?: number
  /** The role was given, not taken. */
  readonly on?: boolean
  readonly role?: string
}

/** A bot was made or dismissed, or a project or thread started. */
export type BotEvent = {
  readonly kind: 'spawned' | 'dismissed'
  readonly by?: string
  readonly bot: string
  readonly member?: AvatarMember
  readonly prompt?: string
  /** The bot that this one was made from. */
  readonly from?: string
  readonly project?: boolean
  readonly lead?: boolean
  /** The chat in which the bot was set up. */
  readonly setup?: string
  /** It ended on its own. */
  readonly idle?: boolean
}
