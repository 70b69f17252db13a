import * as stylex from '@stylexjs/stylex'
import { type ReactNode, use } from 'react'
import { Message, MwMessageBody, MwMessageContent, MwMessageLabel } from '#design/message/message.tsx'
import { opacityTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { textEmphasis } from '#design/type/text-styles.ts'
import { AiBadge } from '#src/people/avatars/ai-badge.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import { MessageActionBar } from '../message-parts/message-action-bar.tsx'
import { MessageContextMenu } from '../message-parts/message-menu.tsx'
import { ChatMessage, ChatMessageRow, MessageMeta } from '../message-row/chat-message.tsx'
import { SessionLookContext, SessionRowActionsContext } from './session-contexts.ts'

type SessionRowFrameProps = {
  readonly rowKey: string
  readonly author: AvatarMember
  /** The person who wrote it; none for workers. */
  readonly by?: string
  /** What a card would be made from. */
  readonly text: string
  readonly at?: string
  readonly sending?: boolean
  /** The text isn't final. */
  readonly writing?: boolean
  /** What the author does right now. */
  readonly status?: ReactNode
  readonly children: ReactNode
}

/** What somebody said in a session, in the look that the screen asks for. */
export function SessionRowFrame(props: SessionRowFrameProps) {
  const { rowKey, author, by, text, sending = false, writing = false } = props
  const { onCreateCard } = use(SessionRowActionsContext)
  const look = use(SessionLookContext)
  const isInBubble = by !== undefined && by === look?.viewerId
  const label = `${author.name}’s message`
  const items = onCreateCard
    ? [{ label: 'Create card', onSelect: () => onCreateCard({ id: rowKey, text, authorName: author.name }) }]
    : []
  const isOff = items.length === 0 || sending || writing || !text.trim()
  return (
    <MessageContextMenu items={items} label={label} disabled={isOff}>
      <ChatMessageRow id={`message-${rowKey}`} className={look && wider}>
        {look ? <CompactMessage {...props} isInBubble={isInBubble} /> : <FullMessage {...props} />}
        {!isOff && (
          <div className={isInBubble ? lifted : undefined}>
            <MessageActionBar label={label} more={items} />
          </div>
        )}
      </ChatMessageRow>
    </MessageContextMenu>
  )
}

function FullMessage({ rowKey, author, at, sending, children }: SessionRowFrameProps) {
  return (
    <ChatMessage
      author={author}
      time={at === undefined ? undefined : Date.parse(at)}
      pending={sending}
      meta={sending && <MessageMeta>Sending</MessageMeta>}
      highlighted={useHighlight(rowKey)}
    >
      {children}
    </ChatMessage>
  )
}

type CompactMessageProps = SessionRowFrameProps & { readonly isInBubble: boolean }

function CompactMessage({ rowKey, author, isInBubble, sending, status, children }: CompactMessageProps) {
  const look = use(SessionLookContext)
  const highlighted = useHighlight(rowKey)
  return (
    <Message
      variant={isInBubble ? 'own' : 'labeled'}
      continuation={!look?.first}
      highlighted={highlighted}
      className={sending ? faded : undefined}
    >
      <MwMessageBody>
        {look?.first && !isInBubble && (
          <MwMessageLabel>
            <MemberAvatar member={author} size="small" />
            <span {...stylex.props(textEmphasis)}>{author.name}</span>
            {author.bot && <AiBadge />}
            {status}
          </MwMessageLabel>
        )}
        {isInBubble ? <MwMessageContent>{children}</MwMessageContent> : children}
      </MwMessageBody>
    </Message>
  )
}

function useHighlight(rowKey: string): boolean | 'fading' {
  const { highlightedKey, highlightedFading } = use(SessionRowActionsContext)
  if (rowKey !== highlightedKey) return false
  return highlightedFading ? 'fading' : true
}

const styles = stylex.create({
  faded: { opacity: opacityTokens.contentFaded },
  /** Its background reaches beyond the texts. */
  wider: { marginInline: `calc(${spaceTokens.size4} * -1)`, paddingInline: spaceTokens.size4 },
  /** A bubble ends where the actions lie: they stand above it. */
  lifted: { insetBlockStart: `calc(${spaceTokens.size4} * -1)`, insetInline: 0, position: 'absolute', zIndex: 2 },
})
const { className: faded } = stylex.props(styles.faded)
const { className: wider } = stylex.props(styles.wider)
const { className: lifted } = stylex.props(styles.lifted)
