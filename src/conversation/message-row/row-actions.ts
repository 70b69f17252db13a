import type { RefObject } from 'react'
import type { RowMessage } from './row-message.ts'

/**
 * What a row can do. Rows get it through a ref, so that a new object doesn't draw them again: whether an action is there
 * is read while drawing, the action itself when somebody uses it.
 */
export type RowActions = {
  /** The conversation. */
  readonly channelId?: string
  readonly react: (id: string, emoji: string) => void
  readonly reply: (message: RowMessage) => void
  readonly pin: (message: RowMessage) => void
  /** Brings a message into view. */
  readonly jump: (id: string, at?: number) => void
  readonly askDelete: (message: RowMessage, withoutAsking: boolean) => void
  /** The message that is being edited: its id, or an update of the current one. */
  readonly setEditing: (next: string | ((current?: string) => string | undefined)) => void
  readonly composer: RefObject<{ focus(): void } | null>
  /** Nothing more is said here: there are no answers and no edits. */
  readonly isClosed?: boolean
  /** Sends a text as this person. */
  readonly say?: (text: string) => void
  /** Whether this person may moderate the author's messages. */
  readonly moderate?: (authorId: string) => boolean
  /** Why nothing can be pinned here. */
  readonly pinHint?: string
  readonly onReact?: (id: string, emoji: string) => Promise<void>
  readonly onPin?: (id: string, pinned: boolean) => Promise<void>
  readonly onThread?: (id: string) => void
  readonly onForward?: (id: string) => void
  readonly onCreateCard?: (message: { id: string; text: string; authorName: string }) => void
  readonly onOpenCard?: (card: { id: string; projectId: string }) => void
  readonly onMarkUnread?: (id: string) => Promise<void>
  readonly onReport?: (message: { id: string; name: string }) => void
  readonly onDelete?: (id: string) => void
  readonly onCopyLink?: (id: string) => void
  readonly onOpenMessage?: (id: string, at: number) => void
  readonly onShowPins?: () => void
  readonly onStop?: (id: string) => void
  readonly onEdit?: (id: string, text: string) => Promise<void>
  readonly onUndo?: (id: string) => Promise<void>
  readonly onRetry?: (id: string) => Promise<void>
  readonly onDecide?: (id: string, approvalKey: string, yes: boolean) => Promise<void>
  readonly onRemoveEmbeds?: (id: string) => void | Promise<void>
  readonly onResend?: (id: string) => void
  readonly onDiscard?: (id: string) => void
}
