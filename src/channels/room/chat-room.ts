import type { Message } from '#modules/message/data.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import type { ChatNativeMessage } from '../messages/chat-message.ts'
import type { SendWhere } from '../send-queue/chat-outbox.ts'
import type { CatchUpSource } from './catch-up.ts'
import type { FoundSource, ShownCatchUp } from './use-catch-up.ts'
import type { VoiceRooms } from './use-place-roster.ts'

/** One open conversation: what shows of it, who is around, and all that can be done there. */
export type ChatRoom = {
  /** The server, or `dm:<id>`. */
  readonly name: string

  /** Oldest first. What is still being sent stands at the end. */
  readonly messages: readonly ChatNativeMessage[]
  /** What was said since the place was opened, also while older messages are on show. */
  readonly arrived: readonly ChatNativeMessage[]
  readonly loaded: boolean
  /** The first message of the place is here. */
  readonly done: boolean
  /** The newest message is here. */
  readonly latest: boolean
  /** Nobody says where the unread messages begin. */
  readonly unreadFrom?: undefined
  /** The message to bring into view; `n` rises with every request. */
  readonly focus?: { readonly id: string; readonly n: number }

  /** Ids of people. */
  readonly online: readonly string[]
  /** Names of the others who are writing. */
  readonly typing: readonly string[]
  readonly voice: VoiceRooms
  /** Bare ids of the channels with something unread, but for the one that is being read. */
  readonly unread: readonly string[]
  /** Every bot that is known here, also the person's own ones from elsewhere. */
  readonly botIdentities: readonly ChatNativeBot[]
  /** The bots of this place. */
  readonly bots: readonly ChatNativeBot[]

  /** A message with files, or a command, is on its way. */
  readonly sending: boolean
  /** The workspace is still there, so results count. */
  readonly sendCurrent: () => boolean
  readonly catchUp?: ShownCatchUp

  /** Loads messages from before the one that follows a gap, or from before all. */
  readonly loadOlder: (afterGap?: string) => void
  readonly loadNewer?: () => void
  readonly jumpToPresent?: () => void
  /** Shows the history around a message. An exact jump ends at it, or says that it is gone. */
  readonly jump: (channelId: string, id: string, at?: number, exact?: boolean) => void
  readonly notifyTyping: () => void

  /** Gives the id of the message once it has arrived, or the key under which it is queued. */
  readonly send: (sent: RoomSend) => Promise<string | undefined>
  /** Tries a failed message again, or gives it up. */
  readonly resend: (key: string) => void
  readonly discard: (key: string) => void

  readonly edit: (id: string, text: string) => Promise<void>
  readonly remove: (id: string) => Promise<void>
  readonly removeEmbeds: (id: string) => Promise<void>
  readonly react: (id: string, emoji: string) => Promise<void>
  readonly pin: (id: string, pinned: boolean) => Promise<void>
  readonly markUnread: (id: string) => Promise<void>

  /** Stops the bots that talk in this place. */
  readonly stop: () => Promise<void>
  /** Takes a bot's message away. */
  readonly undo: (id: string) => Promise<void>
  /** Asks a bot again what its message answered. */
  readonly retry: (id: string) => Promise<void>
  readonly decide: (id: string, approvalKey: string, yes: boolean) => Promise<void>
  readonly dismiss: (bot: ChatNativeBot) => Promise<void>

  readonly dismissCatchUp: () => void
  readonly openCatchupSource: (source: CatchUpSource, open: (found: FoundSource) => void) => Promise<void>
}

export type RoomSend = {
  readonly text: string
  readonly files?: readonly SentFile[]
  readonly replyTo?: string
  readonly where?: SendWhere
  readonly gif?: Message['gif']
  readonly infrastructureScreen?: unknown
}

/** An upload: `key` is its address and name, as `<key>/<name>`. */
export type SentFile = { readonly key: string; readonly width?: number; readonly height?: number }
