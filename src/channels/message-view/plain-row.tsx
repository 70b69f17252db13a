import type { RefObject } from 'react'
import { ChatMessage, ChatMessageContinuation } from '#src/conversation/message-row/chat-message.tsx'
import type { RowActions } from '#src/conversation/message-row/row-actions.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { DayDivider, NewMessagesDivider } from '#src/conversation/system-rows/dividers.tsx'
import { MessageText } from '#src/conversation/text/message-text.tsx'

export type MessageRowProps = {
  readonly m: RowMessage
  readonly newDay: boolean
  readonly unread: boolean
  readonly continued: boolean
  readonly undoable: boolean
  readonly retryable: boolean
  readonly editing: boolean
  readonly flash: 'on' | 'fading' | false
  readonly unreadMention: boolean
  readonly onMentionSeen: (id: string) => void
  readonly replying: boolean
  readonly arrived: boolean
  readonly threadArrived: boolean
  readonly embedsArrived: boolean
  readonly waiting?: string
  readonly cardId?: string
  readonly cardProjectId?: string
  readonly cardKey?: string
  readonly cardTitle?: string
  readonly cardStatus?: string
  /** Draws the row again when what can be done changes. */
  readonly can: string
  readonly act: RefObject<RowActions>
}

export function PlainRow({ m, newDay, unread, continued, arrived, flash }: MessageRowProps) {
  const highlighted = flash === 'on' || flash
  const said = m.reply ? m.reply.parts.map(part => (part.type === 'text' ? part.text : '')).join('') : m.text
  return (
    <div id={`message-${m.id}`} style={{ paddingBlockStart: continued ? 4 : 16 }}>
      {newDay && <DayDivider at={m.at} />}
      {unread && <NewMessagesDivider />}
      {continued ? (
        <ChatMessageContinuation time={m.at} live={arrived} highlighted={highlighted}>
          <MessageText text={said} />
        </ChatMessageContinuation>
      ) : (
        <ChatMessage author={m.author} time={m.at} live={arrived} highlighted={highlighted}>
          <MessageText text={said} />
        </ChatMessage>
      )}
    </div>
  )
}
