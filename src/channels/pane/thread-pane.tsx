import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { type ButtonProps } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { type IconName } from '#design/icons/icon.tsx'
import { useIsTimedOut } from '#src/conversation/composer/timeout.ts'
import { ThreadHeader } from '#src/conversation/system-rows/thread-header.tsx'
import { showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { MarkButton } from '#src/places/marks/mark-button.tsx'
import type { Mentionable } from '../message-view/view-composer.ts'
import type { Profile } from '../message-view/view-contexts.tsx'
import type { ChatNativeMessage } from '../messages/chat-message.ts'
import { useMessageAuthor } from '../messages/message-author.ts'
import { type ThreadInfo, useThreadInfo } from '../messages/use-thread-info.ts'
import { ChannelRoom, JumpToMessage } from '../room/channel-room.tsx'
import type { ChatRoom } from '../room/chat-room.ts'
import { toastNoSource } from '../room/use-catch-up.ts'
import type { PendingSends } from '../send-queue/use-chat-outbox.ts'
import { MessageCard, messageCardProps } from '../side-panels/message-card.tsx'
import { PinnedMessagesPopover } from '../side-panels/pinned-messages-popover.tsx'
import { ChannelPane, type ChannelPaneProps } from './channel-pane.tsx'
import { ThreadProjectButton } from './thread-project-button.tsx'
import { useCopyLink } from './use-copy-link.ts'
import { useThreadChanges } from './use-thread-changes.ts'

type FromScreen = 'me' | 'canPin' | 'moderate' | 'onCatchupSource' | 'cardFor' | 'onOpenCard'

type ThreadPaneProps = Pick<ChannelPaneProps, FromScreen> & {
  /** The server, or `dm:<id>`. */
  readonly room: string
  /** That the thread belongs to. */
  readonly channelId: string
  readonly threadId: string
  readonly pendingSends: PendingSends
  /** The message to show first. */
  readonly focus?: { readonly id: string; readonly at?: number; readonly exact?: boolean }
  readonly mentionables?: readonly Mentionable[]
  readonly profile?: (room: ChatRoom) => Profile
  /** `place` is the thread's name. */
  readonly onCreateCard?: (message: { id: string; text: string; authorName: string }, place: string) => void
  readonly onClose: () => void
  /** Shows the message that the thread began with, in its channel. */
  readonly onJump: (message: { readonly id: string; readonly at: number }) => void
}

/** A thread beside its channel. */
export function ThreadPane(props: ThreadPaneProps) {
  const { room, channelId, threadId, pendingSends, focus, onClose } = props
  const { info, refetch } = useThreadInfo(room, channelId, threadId)
  const isGone = info === null
  const end = useEffectEvent(() => {
    if (focus?.exact) toastNoSource()
    showLostDrafts('This thread is gone', [threadId])
    onClose()
  })
  useEffect(() => {
    if (isGone) end()
  }, [isGone])
  return (
    <section aria-label="Thread" {...stylex.props(styles.pane)}>
      <ChannelRoom room={room} channelId={threadId} pendingSends={pendingSends}>
        {chat => (
          <>
            {focus && <JumpToMessage room={chat} channelId={threadId} to={focus} />}
            <Conversation {...props} chat={chat} info={info ?? undefined} refetch={refetch} />
          </>
        )}
      </ChannelRoom>
    </section>
  )
}

type ConversationProps = ThreadPaneProps & {
  readonly chat: ChatRoom
  readonly info: ThreadInfo | undefined
  readonly refetch: () => void
}

function Conversation({ chat, info, refetch, ...props }: ConversationProps) {
  const { threadId, mentionables = NOBODY, profile, onCreateCard, onClose, onJump, ...fromScreen } = props
  const [arePinsOpen, setPinsOpen] = useState(false)
  const copyLink = useCopyLink()
  const mayChange = !useIsTimedOut() && info?.manage === true
  const name = info?.name ?? 'Thread'
  const { bots } = chat
  const everybody = useMemo(
    () => [...mentionables, ...bots.map(bot => ({ name: bot.name, bot: true, seed: bot.id, hint: bot.prompt }))],
    [mentionables, bots],
  )
  const starter = info?.starter
  return (
    <ChannelPane
      {...fromScreen}
      thread
      room={chat}
      channel={{ _id: threadId, name }}
      mentionables={everybody}
      profile={profile?.(chat)}
      onShowPins={() => setPinsOpen(true)}
      onCreateCard={onCreateCard && (message => onCreateCard(message, name))}
      titleControl={info && <ThreadMark info={info} refetch={refetch} mayChange={mayChange} />}
      trailing={
        <>
          {info && mayChange && <Managing info={info} refetch={refetch} />}
          {copyLink && (
            <HeaderButton
              icon="link"
              label="Copy thread link"
              onClick={() => void copyLink({ thread: threadId }, 'Thread link copied')}
            />
          )}
          <PinnedMessagesPopover
            channelId={threadId}
            open={arePinsOpen}
            onOpenChange={setPinsOpen}
            onJump={({ id, created_at }) => chat.jump(threadId, id, created_at)}
          />
          <HeaderButton icon="close" label="Close thread" onClick={onClose} />
        </>
      }
      intro={
        <ThreadHeader name={name} archived={info?.archived}>
          {/* Until it is read, nobody knows whether it was deleted. */}
          {info ? starter && <Starter message={starter} onJump={onJump} /> : <></>}
        </ThreadHeader>
      }
    />
  )
}

type StarterProps = Pick<ThreadPaneProps, 'onJump'> & { readonly message: ChatNativeMessage }

const Starter = ({ message, onJump }: StarterProps) => (
  <MessageCard
    {...messageCardProps(message, useMessageAuthor())}
    onClick={() => onJump({ id: message.id, at: message.created_at })}
  />
)

type ManagedProps = { readonly info: ThreadInfo; readonly refetch: () => void }

function ThreadMark({ info, refetch, mayChange }: ManagedProps & { readonly mayChange: boolean }) {
  const { setMark } = useThreadChanges(info, refetch)
  return (
    <MarkButton
      mark={info.mark}
      fallback="thread"
      label="Change the thread's icon and color"
      onChange={mayChange ? setMark : undefined}
    />
  )
}

function Managing({ info, refetch }: ManagedProps) {
  const { id, serverId, parentId, archived } = info
  const { toggleArchived } = useThreadChanges(info, refetch)
  return (
    <>
      <ThreadProjectButton threadId={id} serverId={serverId} parentId={parentId} />
      <HeaderButton
        icon={archived ? 'unarchive' : 'archive'}
        label={archived ? 'Unarchive thread' : 'Archive thread'}
        onClick={() => void toggleArchived()}
      />
    </>
  )
}

type HeaderButtonProps = Pick<ButtonProps, 'onClick'> & { readonly icon: IconName; readonly label: string }

const HeaderButton = ({ icon, label, onClick }: HeaderButtonProps): ReactNode => (
  <IconButton icon={icon} tone="muted" size="icon" aria-label={label} title={label} onClick={onClick} />
)

const NOBODY: readonly Mentionable[] = []

const styles = stylex.create({
  pane: { display: 'flex', flexDirection: 'column', flexGrow: 1, minHeight: 0, minWidth: 0 },
})
