import * as stylex from '@stylexjs/stylex'
import { useContext, useState } from 'react'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { useUntil } from '#src/backend/clocks.ts'
import { formatClockTime } from '#src/lib/time/format-time.ts'
import { isWorking } from '../bot-reply/reply-text.ts'
import { SwipeReplyRow } from '../composer/swipe-reply-row.tsx'
import { MessageActionBar } from '../message-parts/message-action-bar.tsx'
import { MessageContextMenu, type MessageMenuItem } from '../message-parts/message-menu.tsx'
import { ReactionRow } from '../message-parts/reaction-row.tsx'
import { ReplyPreview } from '../message-parts/reply-preview.tsx'
import { SendFailureNotice } from '../message-parts/send-failure-notice.tsx'
import { ThreadChip } from '../message-parts/thread-chip.tsx'
import { CardLink } from '../system-rows/card-link.tsx'
import { ChatMessage, ChatMessageContinuation, ChatMessageRow, MessageMeta } from './chat-message.tsx'
import { useMentionFlash } from './mention-flash.ts'
import { MessageBody } from './message-body.tsx'
import { isEditable, messageMenuItems } from './message-menu-items.ts'
import type { MessageRowProps } from './message-row-props.ts'
import { AuthorCardContext } from './row-contexts.ts'
import type { RowMessage } from './row-message.ts'

/** So long a message may take to be sent before it looks like one that isn't. */
const SENDING_LOOK_AFTER_MS = 5000

/** What somebody said, with all that can be done with it. */
export function ChatRow(props: MessageRowProps) {
  const { m, act, continued = false, editing = false, arrived = false } = props
  const { id, author, at, outgoing, replyTo, reply } = m
  const { isClosed = false, onDelete } = act.current
  /** No actions: the message isn't stored yet, or the place is closed and the viewer may delete nothing there. */
  const isFixed = outgoing !== undefined || (isClosed && !onDelete)
  const isQuick = useUntil(outgoing === 'sending' ? at + SENDING_LOOK_AFTER_MS : undefined)
  const enters = useEntrance(m, arrived)
  const cardOf = useContext(AuthorCardContext)
  const highlighted = useHighlight(props)

  const label = `${author.name}’s message at ${formatClockTime(at)}`
  const items = messageMenuItems(props)
  const content = (
    <>
      <MessageBody {...props} />
      <BelowBody {...props} />
    </>
  )
  return (
    <div {...stylex.props(styles.row, !continued && styles.first)}>
      <MessageContextMenu items={items} label={label} disabled={outgoing !== undefined}>
        <ChatMessageRow id={`message-${id}`} sending={outgoing === 'sending' && !isQuick} arrived={enters}>
          <SwipeReplyRow value={id} disabled={editing || isFixed || isClosed}>
            {replyTo && (
              <ReplyPreview
                reply={{ ...replyTo, files: replyTo.files > 0 }}
                onJump={() => act.current.jump(replyTo.id, replyTo.at)}
              />
            )}
            {continued ? (
              <ChatMessageContinuation time={at} highlighted={highlighted}>
                {content}
              </ChatMessageContinuation>
            ) : (
              <ChatMessage
                author={author}
                card={m.authorId && cardOf?.(m)}
                time={at}
                highlighted={highlighted}
                meta={reply && isWorking(reply) && <MessageMeta>Working for {reply.for}</MessageMeta>}
              >
                {content}
              </ChatMessage>
            )}
          </SwipeReplyRow>
          {!editing && !isFixed && <ActionBar {...props} label={label} items={items} />}
        </ChatMessageRow>
      </MessageContextMenu>
    </div>
  )
}

type ActionBarProps = MessageRowProps & {
  readonly label: string
  readonly items: readonly MessageMenuItem[]
}

function ActionBar({ m, act, continued, label, items }: ActionBarProps) {
  const { id, reply, thread } = m
  const can = act.current
  const { isClosed = false } = can
  return (
    <MessageActionBar
      label={label}
      continued={continued}
      onReact={can.onReact && (emoji => act.current.react(id, emoji))}
      onReply={isClosed ? undefined : () => act.current.reply(m)}
      onEdit={!isClosed && isEditable(m) ? () => act.current.setEditing(id) : undefined}
      onThread={can.onThread && (thread || !isClosed) ? () => act.current.onThread?.(id) : undefined}
      threaded={thread !== undefined}
      onStop={reply && isWorking(reply) && can.onStop ? () => act.current.onStop?.(id) : undefined}
      more={items}
    />
  )
}

const NO_REACTIONS = [] as const

function BelowBody({ m, act, threadArrived, ...card }: MessageRowProps) {
  const { id, thread, outgoing, problem, reactions = NO_REACTIONS } = m
  const { cardId, cardProjectId, cardKey, cardTitle, cardStatus } = card
  const can = act.current
  return (
    <>
      {thread && <ThreadChip thread={thread} arrived={threadArrived} onOpen={() => act.current.onThread?.(id)} />}
      {cardId !== undefined && cardProjectId !== undefined && can.onOpenCard && (
        <CardLink
          ticketKey={cardKey}
          title={cardTitle}
          status={cardStatus}
          onOpen={() => act.current.onOpenCard?.({ id: cardId, projectId: cardProjectId })}
        />
      )}
      {can.onReact && !outgoing && (
        <ReactionRow reactions={reactions} onReact={emoji => act.current.react(id, emoji)} />
      )}
      {outgoing === 'failed' && (
        <SendFailureNotice
          problem={problem}
          onRetry={() => act.current.onResend?.(id)}
          onDelete={() => act.current.onDiscard?.(id)}
        />
      )}
    </>
  )
}

/** Somebody who jumped here or answers it sees more than a mention would show. */
function useHighlight({ m, replying, flash, unreadMention, onMentionSeen }: MessageRowProps): boolean | 'fading' {
  const mention = useMentionFlash(m.id, Boolean(unreadMention && m.mentionsMe), onMentionSeen)
  if (replying || flash === 'on') return true
  if (flash === 'fading') return flash
  return mention === 'fading' ? mention : mention === 'on'
}

/** A message that is older has been seen, or would come in while somebody scrolls to it. */
const ENTRANCE_MS = 3000

/** Whether the row comes in in motion: decided once, so that nothing moves when it is stored. */
function useEntrance(m: RowMessage, arrived: boolean): boolean {
  const [enters] = useState(
    () => (arrived || m.live === true) && (m.reply !== undefined || Date.now() - m.at < ENTRANCE_MS),
  )
  return enters
}

const styles = stylex.create({
  /** Its actions look how wide it is. */
  row: { containerName: 'message-row', containerType: 'inline-size' },
  first: { paddingBlockStart: spaceTokens.size3 },
})
