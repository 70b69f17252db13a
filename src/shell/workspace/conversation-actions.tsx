import type { ReactNode } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwPanelHeaderExtras } from '#design/frame/panel-header.tsx'
import { MwMenuContent, MwMenuItem, MwMenuSeparator } from '#design/menus/menu.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { isPair } from '#src/places/directory/direct-chat.ts'
import { loadFailure } from '#src/places/directory/directory-query.ts'
import { useChannelThreads } from '#src/channels/messages/use-channel-threads.ts'
import type { ChatRoom } from '#src/channels/room/chat-room.ts'
import { PanelPopover } from '#src/channels/side-panels/panel-popover.tsx'
import { PinnedMessagesPopover } from '#src/channels/side-panels/pinned-messages-popover.tsx'
import { ThreadsPanel } from '#src/channels/side-panels/threads-panel.tsx'
import type { DialogRequest } from '#src/navigation/dialog-request.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import { DmCallButton } from '#src/voice/screens/rings/dm-call-button.tsx'
import { ContinueInProject } from '../place-menus/continue-in-project.tsx'
import type { OpenChannel } from '../place/place-state.ts'
import type { WorkspaceState } from './workspace-state.ts'

type ActionsProps = { readonly channel: OpenChannel; readonly workspace: WorkspaceState; readonly room: ChatRoom }

/** What the header of a conversation offers beside its name. */
export function ConversationActions({ channel, workspace, room }: ActionsProps) {
  const { me, dm, voice, beside, setChatBeside, server, pinsFor, setPinsFor, threadsFor, setThreadsFor } = workspace
  const { _id: id, type } = channel
  if (beside) {
    return (
      <IconButton icon="close" tone="muted" size="icon" aria-label="Close chat" onClick={() => setChatBeside(false)} />
    )
  }
  return (
    <MwPanelHeaderExtras>
      {dm && !dm.bot && (
        <DmCallButton
          voice={voice}
          dmId={dm.id}
          userId={dm.user.id}
          name={shownName(dm.user)}
          pair={isPair(dm)}
          selfId={me.id}
        />
      )}
      {type !== 'forum' && (
        <PinnedMessagesPopover
          channelId={server ? id : `dm:${id}`}
          open={pinsFor === id}
          onOpenChange={open => setPinsFor(open ? id : null)}
          onJump={message => room.jump(id, message.id, message.created_at)}
        />
      )}
      {server && type !== 'forum' && (
        <PanelPopover
          icon="thread"
          label="Threads"
          open={threadsFor === id}
          onOpenChange={open => setThreadsFor(open ? id : null)}
        >
          <Threads channelId={id} workspace={workspace} />
        </PanelPopover>
      )}
      <OptionsMenu channel={channel} workspace={workspace} />
    </MwPanelHeaderExtras>
  )
}

function Threads({ channelId, workspace }: { readonly channelId: string; readonly workspace: WorkspaceState }) {
  const { setThreadOpen, setThreadsFor, setSearch } = workspace
  const threads = useChannelThreads(channelId)
  return (
    <ThreadsPanel
      loadFailed={loadFailure(threads, 'the threads')}
      threads={threads.data?.map(({ created_at, last_at = created_at, starter, ...thread }) => ({
        ...thread,
        at: last_at,
        ...(starter && { starter: starter.author_name }),
      }))}
      onOpen={threadId => {
        setThreadsFor(null)
        setSearch(null)
        setThreadOpen({ channelId, threadId })
      }}
    />
  )
}

function OptionsMenu({ channel, workspace }: Omit<ActionsProps, 'room'>) {
  const { dm, continueFrom, can, startProject, navigate } = workspace
  const groups = [
    continueFrom && (
      <ContinueInProject
        source={continueFrom}
        onNew={dm || can('can_create_projects') ? startProject : undefined}
        onOpen={(serverId, channelId) => navigate(`/channels/${serverId}/${channelId}`)}
      />
    ),
    dm && !dm.group && !dm.bot && <BlockItem {...workspace} />,
    ...channelItems(channel, workspace),
  ].filter(Boolean)
  if (groups.length === 0) return null
  const label = dm ? 'Chat options' : 'Channel options'
  return (
    <MenuRoot>
      <MenuTrigger render={<IconButton icon="more" tone="muted" size="icon" aria-label={label} title={label} />} />
      <MwMenuContent align="end">{groups}</MwMenuContent>
    </MenuRoot>
  )
}

function BlockItem({ dm, isBlocked, toggleBlock }: WorkspaceState) {
  if (!dm) return null
  const { id, name } = dm.user
  return (
    <MwMenuItem
      key="block"
      data-agent-confirm={isBlocked(id) ? undefined : 'Blocks this person'}
      onSelect={() => toggleBlock(id, name)}
    >
      {`${isBlocked(id) ? 'Unblock' : 'Block'} @${name}`}
    </MwMenuItem>
  )
}

function channelItems(channel: OpenChannel, { server, admin, manageChannels, setDialog }: WorkspaceState): ReactNode[] {
  if (!server || !admin) return []
  const { _id: channelId, name, topic, type, slow_seconds } = channel
  const asks = (label: string, request: DialogRequest) => (
    <MwMenuItem key={label} onSelect={() => setDialog(request)}>
      {label}
    </MwMenuItem>
  )
  return [
    asks('Rename channel', { kind: 'renameChannel', channelId }),
    asks(topic ? 'Edit topic' : 'Add a topic', { kind: 'channelTopic', channelId }),
    type === 'forum' && asks('Edit tags', { kind: 'forumTags' }),
    asks(slow_seconds ? 'Change slow mode' : 'Slow mode', { kind: 'channelSlowMode', channelId }),
    asks('Move to category', { kind: 'channelCategory', channelId }),
    manageChannels && asks('Who can see this', { kind: 'channelAccess', channelId }),
    <MwMenuSeparator key="before delete" />,
    <MwMenuItem
      key="delete"
      destructive
      data-agent-confirm="Deletes this channel and its messages"
      onSelect={() => setDialog({ kind: 'deleteChannel', serverId: server._id, channelId, name, project: false })}
    >
      Delete channel
    </MwMenuItem>,
  ]
}
