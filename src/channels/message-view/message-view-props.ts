import type { ReactNode } from 'react'
import type { BotReply } from '#modules/message/bot-reply.ts'
import type { RowActions } from '#src/conversation/message-row/row-actions.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import type { CatchUpSource } from '../room/catch-up.ts'
import type { ShownCatchUp } from '../room/use-catch-up.ts'
import type { Mentionable, ViewComposerProps } from './view-composer.ts'
import type { Profile } from './view-contexts.tsx'
import type { ViewHeaderProps } from './view-header.tsx'

/** The card that was made of a message. */
type MessageCardLink = {
  readonly id: string
  readonly projectId: string
  readonly key?: string
  readonly title?: string
  readonly status?: string
}

/** What the view itself makes of the callbacks. */
type OwnActions = 'react' | 'reply' | 'pin' | 'jump' | 'askDelete' | 'setEditing' | 'composer' | 'say'
type Composing =
  | 'composerLabel'
  | 'sendPending'
  | 'sendCurrent'
  | 'onSend'
  | 'onUpload'
  | 'onMeet'
  | 'onType'
  | 'onJumpToPresent'
  | 'maxLength'

export type MessageViewProps = Omit<RowActions, OwnActions> &
  Partial<Pick<ViewComposerProps, Composing>> &
  ViewHeaderProps & {
    /** By which drafts and what has arrived are kept: a channel's id, or `dm:<id>`. */
    readonly channelId?: string
    readonly serverName?: string

    /** Oldest first. */
    readonly messages: readonly RowMessage[]
    readonly loaded?: boolean
    /** The first message of the place is among them. */
    readonly done?: boolean
    /** The newest message is among them. */
    readonly latest?: boolean
    /** How much was said since the place was opened. */
    readonly said?: number
    /** The time of the first unread message. */
    readonly unreadFrom?: number
    /** A message to bring into view; `n` rises with every request. */
    readonly focus?: { readonly id: string; readonly n: number }
    /** Asks for messages from before the one that follows a gap, or from before all. */
    readonly onLoadOlder?: (afterGap?: string) => void
    readonly onLoadNewer?: () => void

    /** Names of those who write now. */
    readonly typing?: readonly string[]
    readonly mentionables?: readonly Mentionable[]
    readonly profile?: Profile
    readonly canUndo?: (authorId: string, reply: BotReply) => boolean
    /** The name of whom a bot waits for. */
    readonly waitingOn?: (authorId: string, reply: BotReply) => string | undefined
    readonly cardFor?: (messageId: string) => MessageCardLink | undefined

    readonly catchUp?: ShownCatchUp
    readonly onDismissCatchUp?: () => void
    readonly onCatchupSource?: (source: CatchUpSource) => void

    /** The place is its server's welcome channel. */
    readonly welcome?: boolean
    readonly welcomeDone?: readonly string[]
    readonly onWelcomeStep?: (step: string) => void
    readonly onInvite?: () => void
    readonly onStartProject?: () => void
    readonly onSetupBot?: () => void

    /** In the place of the words at the beginning of a history. */
    readonly intro?: ReactNode
    /** In the place of the composer. */
    readonly closed?: ReactNode
  }
