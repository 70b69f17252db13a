import { useEffect, useMemo } from 'react'
import { channelRecords } from '#modules/channel/records.ts'
import { threadName } from '#src/lib/markdown/thread-name.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { ChannelPane } from '#src/channels/pane/channel-pane.tsx'
import { botMoodsOf } from '#src/channels/pane/to-row-message.ts'
import { ChannelRoom, JumpToMessage } from '#src/channels/room/channel-room.tsx'
import type { ChatRoom } from '#src/channels/room/chat-room.ts'
import { useCardFromMessage } from '#src/conversation/card-from-message/use-card-from-message.tsx'
import { arriveAt } from '#src/host/arrival.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { profileCards } from '../people/profile-cards.tsx'
import type { OpenChannel } from '../place/place-state.ts'
import { ConversationActions } from './conversation-actions.tsx'
import { conversationTitle } from './conversation-title.tsx'
import { mentionablesOf } from './mentionables.ts'
import { MessageSearch } from './message-search.tsx'
import { isUnderCall, type WorkspaceState } from './workspace-state.ts'

type ConversationProps = { readonly channel: OpenChannel; readonly workspace: WorkspaceState }

/** A server's channel or a direct chat, with all that the workspace knows of it. */
export const ConversationScreen = (props: ConversationProps) => {
  const { channel, workspace } = props
  const { openRoom = '', pendingSends, jump, onJumped } = workspace
  return (
    <ChannelRoom room={openRoom} channelId={channel._id} hidden={isUnderCall(workspace)} pendingSends={pendingSends}>
      {room => (
        <>
          {jump && <JumpToMessage room={room} channelId={jump.channelId} to={jump} onDone={onJumped} />}
          <Conversation {...props} room={room} />
        </>
      )}
    </ChannelRoom>
  )
}

function Conversation({ channel, workspace, room }: ConversationProps & { readonly room: ChatRoom }) {
  const { me, dm, server, audience, reachableBots, slots, navigate, can, admin, guest } = workspace
  const { welcomeSteps, startInvite, startProject, setPinsFor, moderate } = workspace
  useRoomNews(room, workspace)
  const { onThread, onCatchupSource } = useThreadStart(channel, workspace, room)
  const cards = useCardFromMessage({
    viewerId: me.id,
    guest,
    server,
    canManageServer: admin,
    navigate,
  })
  const mentionables = useMemo(
    () => mentionablesOf({ people: audience, bots: room.bots, reachableBots: dm ? reachableBots : [] }),
    [audience, room.bots, dm, reachableBots],
  )
  const { online, bots, dismiss } = room
  const profile = useMemo(
    () => profileCards(workspace).profile({ online, bots, dismiss }),
    [workspace, online, bots, dismiss],
  )
  const { search, covers } = workspace
  /** The results lie over the conversation, with the field. */
  const isCovered = covers && search !== null && !search.shut
  const isWelcome = server?.channels.find(({ type, bot_project }) => type === 'text' && !bot_project)?._id
  const placeId = toPlaceId(channel._id, room.name)
  return (
    <>
      <ChannelPane
        {...conversationTitle({ channel, workspace })}
        me={me}
        room={room}
        channel={channel}
        dm={dm ? (dm.group ? 'group' : true) : false}
        guest={guest}
        canPin={dm !== undefined || can('can_manage_messages')}
        moderate={dm ? undefined : moderate}
        mentionables={mentionables}
        profile={profile}
        serverName={server?.name}
        onInvite={admin ? startInvite : undefined}
        onStartProject={can('can_create_projects') ? () => startProject() : undefined}
        welcome={channel._id === isWelcome}
        welcomeDone={welcomeSteps.done}
        onWelcomeStep={welcomeSteps.mark}
        onShowPins={() => setPinsFor(channel._id)}
        onThread={server && onThread}
        cardFor={cards.cardFor}
        onOpenCard={cards.openCard}
        onCreateCard={
          cards.canCreateCard
            ? ({ id, text, authorName }) =>
                cards.openCreateCard({ messageId: id, placeId, text, authorName, placeLabel: channel.name })
            : undefined
        }
        onCatchupSource={onCatchupSource}
        forum={forumOf(channel, workspace)}
        leading={slots.leading}
        trailing={
          <>
            <ConversationActions channel={channel} workspace={workspace} room={room} />
            {slots.trailing}
            {!isCovered && <MessageSearch workspace={workspace} />}
          </>
        }
      />
      {cards.dialog}
    </>
  )
}

/** What a forum needs of the workspace; nothing for other channels. */
function forumOf({ _id: channelId, type, tags = [] }: OpenChannel, workspace: WorkspaceState) {
  if (type !== 'forum') return undefined
  const { threadOpen, setThreadOpen, setSearch, setDialog, myTimeout } = workspace
  const isMuted = Boolean(myTimeout && myTimeout > Date.now())
  return {
    tags,
    activeId: threadOpen?.threadId,
    onNewPost: isMuted ? undefined : () => setDialog({ kind: 'newPost' }),
    onOpen(threadId: string) {
      setSearch(null)
      setThreadOpen({ channelId, threadId })
    },
  }
}

/** Lets the parts around the conversation know what goes on in it. */
function useRoomNews(room: ChatRoom, { setRoomNews }: WorkspaceState) {
  const moods = botMoodsOf(room.messages)
  const doing = JSON.stringify([...moods])
  const { dismiss, jumpToPresent } = useSteady({
    dismiss: (bot: Parameters<ChatRoom['dismiss']>[0]) => room.dismiss(bot),
    jumpToPresent: () => room.jumpToPresent?.(),
  })
  useEffect(() => {
    setRoomNews({ moods: new Map(JSON.parse(doing) as [string, never][]), dismiss, jumpToPresent })
  }, [setRoomNews, doing, dismiss, jumpToPresent])
  useEffect(() => () => setRoomNews(null), [setRoomNews])
}

function useThreadStart(channel: OpenChannel, workspace: WorkspaceState, room: ChatRoom) {
  const { server, setThreadOpen, openFromInbox } = workspace
  const { createThread } = useRecords(channelRecords).commands
  return useSteady({
    async onThread(messageId: string) {
      if (!server) return
      const message = room.messages.find(({ id }) => id === messageId)
      if (message?.thread) return setThreadOpen({ channelId: channel._id, threadId: message.thread.id })
      const name = threadName(message?.text ?? '')
      const thread = { serverId: server._id, parentId: channel._id, messageId, name }
      const starting = toastFailure(settleCommand(createThread(thread, { direct: true })))
      arriveAt(starting.then(started => started?.id))
      const { answer: started, isHere } = await waitHere(starting)
      if (started && isHere) setThreadOpen({ channelId: channel._id, threadId: started.id })
    },
    onCatchupSource: ({ id, channel_id: channelId, created_at: at, room: place }: Found) =>
      openFromInbox({ room: place, channelId, message: { id, at } }, true),
  })
}

type Found = Parameters<NonNullable<Parameters<typeof ChannelPane>[0]['onCatchupSource']>>[0]
