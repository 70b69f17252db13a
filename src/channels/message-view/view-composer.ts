import type { Message } from '#modules/message/data.ts'
import type { Uploader } from '#src/conversation/composer/pending-upload.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import type { SentFile } from '../room/chat-room.ts'

/** What the view does with the composer at its foot. */
export type ComposerHandle = {
  readonly focus: () => void
  readonly attach: (files: Iterable<File>) => void
  /** Puts words before the draft, with the caret at its end. */
  readonly begin: (text: string) => void
  /** Sends a text as the person at once, and leaves the draft alone. */
  readonly say: (text: string) => void
}

/** Somebody who can be mentioned. */
export type Mentionable = AvatarMember & { readonly hint?: string }

/** What the composer gets of the view. It keeps the draft, the files and what is open to itself. */
export type ViewComposerProps = {
  readonly ref: React.Ref<ComposerHandle>
  /** By which drafts are kept: a channel's id, or `dm:<id>`. */
  readonly channelId: string | undefined
  readonly name: string
  /** Stands before the name. */
  readonly mark: '#' | '@' | ''
  readonly thread: boolean
  readonly composerLabel?: string
  readonly maxLength: number
  readonly mentionables: readonly Mentionable[]
  readonly typers: readonly AvatarMember[]

  readonly sendPending: boolean
  readonly sendCurrent: () => boolean
  /** Gives the key of a message that is queued. */
  readonly onSend?: (
    text: string,
    files: readonly SentFile[],
    replyTo: string | undefined,
    gif: Message['gif'] | undefined,
  ) => Promise<string | undefined>
  readonly onUpload?: Uploader
  /** Starts a bot from a `/bot` command. */
  readonly onMeet?: (text: string) => Promise<void>
  readonly onBotStarted?: () => void
  readonly onType?: () => void
  /** The catch-up is being read, which says so itself. */
  readonly catchUpReading: boolean

  readonly activeReply?: RowMessage
  readonly onCancelReply: () => void
  /** Takes the person's newest message back into editing. */
  readonly onEditLast: () => boolean
  /** Given while the list shows older messages. */
  readonly onJumpToPresent?: () => void
  /** Something was sent: the list goes to its end. */
  readonly onSent: () => void
}
