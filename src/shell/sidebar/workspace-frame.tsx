import { type ReactNode, useEffect, useMemo } from 'react'
import { accountRecords } from '#modules/account/records.ts'
import type { Account } from '#modules/account/data.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { isMac } from '#src/host/platform.ts'
import { isServerPage } from '#src/navigation/place-ref.ts'
import { openSettings } from '#src/navigation/settings-location.ts'
import { presenceLabels } from '#src/people/avatars/presence.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import { presenceRoomKey } from '#src/places/presence/presence-room-key.ts'
import { useInboxSignal } from '#src/places/unread/use-inbox-signal.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { channelRows } from '../place-menus/channel-rows.tsx'
import { fetchMenus, NotificationMenu, ServerMenu, StatusMenu } from '../place-menus/late-menus.ts'
import { usePeople } from '../people/use-people.tsx'
import { ChannelKeys } from '../switcher/channel-keys.tsx'
import { channelOrder } from '../place/channel-sections.ts'
import { type HeaderSlots, useWorkspace, type WorkspaceState } from '../workspace/workspace-state.ts'
import { directChatSidebar } from './direct-chat-sidebar.tsx'
import { serverRows } from './server-rows.tsx'
import { type SidebarWays, useSidebarWays } from './use-sidebar-ways.ts'
import { WorkspaceSidebar, type WorkspaceSidebarProps } from './workspace-sidebar.tsx'

type WorkspaceFrameProps = Pick<WorkspaceSidebarProps, 'aside' | 'banner' | 'voicePanel' | 'inbox'> & {
  readonly children: (slots: HeaderSlots) => ReactNode
}

/** The sidebar with the screen beside it. */
export function WorkspaceFrame(props: WorkspaceFrameProps) {
  const workspace = useWorkspace()
  return workspace && <Frame {...props} workspace={workspace} />
}

function Frame({ workspace, ...given }: WorkspaceFrameProps & { readonly workspace: WorkspaceState }) {
  const { me, sid, cid, servers, server, dms = [], channel, openRoom, unreadRooms, notify, flags, voice } = workspace
  const ways = useSidebarWays(workspace)
  const people = usePeople(workspace)
  const look = memberLook(me, { online: me.status !== 'invisible' })
  // The list has a server's name before the server itself is there.
  const known = server ?? servers.find(({ _id }) => _id === sid)
  const isMember = server !== undefined && !workspace.guest
  useEffect(fetchMenus, [])
  return (
    <>
      <Keys workspace={workspace} ways={ways} />
      <WorkspaceSidebar
        {...given}
        {...ways}
        people={people}
        me={{ ...look, id: me.id }}
        status={voice.connected ? 'In voice' : (look.custom ?? presenceLabels[me.status ?? 'online'])}
        userMenu={<OwnMenu {...me} custom={look.custom} />}
        servers={serverRows({ servers, openRoom, unreadRooms, notify, hrefOf: ways.hrefOf })}
        serverId={sid}
        serverName={sid === 'dms' ? 'Direct messages' : (known?.name ?? '')}
        serverBanner={known?.banner}
        serverMenu={server && (navigation => <OpenServerMenu workspace={workspace} navigation={navigation} />)}
        dmUnread={dms.filter(({ id }) => `dm:${id}` !== openRoom && unreadRooms.includes(`dm:${id}`)).length}
        sidebar={directChatSidebar(workspace, ways)}
        channels={useChannelRows(workspace, ways)}
        channelId={cid}
        project={channel?.bot_project === true}
        sections
        cards={isMember ? { href: ways.hrefOf(server._id, 'cards') } : undefined}
        changes={isMember && flags.enabled.changes ? { href: ways.hrefOf(server._id, 'changes') } : undefined}
        health={
          isMember && flags.enabled.health ? { href: ways.hrefOf(server._id, 'health'), tone: 'healthy' } : undefined
        }
        devTools={
          flags.isDev
            ? {
                open: flags.devToolsOpen,
                overrides: flags.overrideCount,
                onOpen: () => flags.setDevToolsOpen(true),
              }
            : undefined
        }
        inboxMention={useInboxSignal()}
        presence={{ main: roomOf(workspace), aside: presenceRoomKey({ channel: workspace.threadOpen?.threadId }) }}
        lasts={workspace.follow.target === undefined}
      />
    </>
  )
}

function Keys({ workspace, ways }: { readonly workspace: WorkspaceState; readonly ways: SidebarWays }) {
  const { cid, server, dms = [], openRoom, unreadRooms, unreadChannels } = workspace
  const isVoice = (id: string) => server?.channels.find(({ _id }) => _id === id)?.type === 'voice'
  const chats = dms.map(({ id }) => id)
  return (
    <ChannelKeys
      channels={server ? channelOrder(server.channels).filter(id => !isVoice(id)) : chats}
      unread={server ? unreadChannels : chats.filter(id => unreadRooms.includes(`dm:${id}`))}
      channelId={isServerPage(cid) ? undefined : cid}
      room={openRoom === 'dms' ? undefined : openRoom}
      onGo={id => void (server ? ways.onChannel(id) : ways.onDm(id))}
      onJumpToPresent={workspace.room?.jumpToPresent}
    />
  )
}

/** Made anew only when something about them has changed: a server may have hundreds. */
function useChannelRows(workspace: WorkspaceState, ways: SidebarWays) {
  const { me, server, unreadChannels, room, notify, admin, manageChannels, setDialog, askToDeleteProject } = workspace
  const createProjects = workspace.can('can_create_projects')
  const { connected, target } = workspace.voice
  const listed = Array.from(room?.voice ?? [], ([id, people]) => (people.length > 0 ? id : undefined))
  // Only which ones: who is in them changes more often.
  const occupied = JSON.stringify([...listed, connected ? target?.channelId : undefined].filter(Boolean))
  const { onOpenChannel, hrefOf: hrefForChannel } = ways
  return useMemo(
    () =>
      server &&
      channelRows({
        me,
        server,
        unread: unreadChannels,
        notify,
        admin,
        manageChannels,
        createProjects,
        setDialog,
        askToDeleteProject,
        occupied: JSON.parse(occupied) as string[],
        onOpenChannel,
        hrefForChannel,
      }),
    [
      me,
      server,
      unreadChannels,
      notify,
      admin,
      manageChannels,
      createProjects,
      setDialog,
      askToDeleteProject,
      occupied,
      onOpenChannel,
      hrefForChannel,
    ],
  )
}

/** A project's pages have rooms of their own. */
function roomOf({ sid, cid, dm, channel, flags }: WorkspaceState): string | undefined {
  if (dm) return presenceRoomKey({ dm: dm.id })
  if (cid === 'cards') return presenceRoomKey({ board: sid })
  if (cid === 'changes' || cid === 'health') return flags.enabled[cid] ? presenceRoomKey({ [cid]: sid }) : undefined
  return channel?.bot_project ? undefined : presenceRoomKey({ channel: channel?._id })
}

type OpenServerMenuProps = { readonly workspace: WorkspaceState; readonly navigation: ReactNode }

function OpenServerMenu({ workspace, navigation }: OpenServerMenuProps) {
  const { me, server, admin, can, guest, notify, startInvite, setDialog } = workspace
  if (!server) return null
  return (
    <ServerMenu
      name={server.name}
      navigation={navigation}
      owner={server.owner_id === me.id}
      admin={admin}
      notifyItems={<NotificationMenu id={server._id} what="server" prefs={notify} room={server._id} />}
      onInvite={can('can_invite') || guest ? startInvite : undefined}
      onCreateChannel={() => setDialog({ kind: 'createChannel' })}
      onCreateCategory={() => setDialog({ kind: 'createCategory' })}
      onPeople={() => openSettings('server-people')}
      onSettings={() => openSettings('server')}
      settingsShortcut={isMac ? '⌘⇧,' : 'Ctrl+Shift+,'}
      onLeave={() => setDialog({ kind: 'leave', serverId: server._id, serverName: server.name })}
    />
  )
}

function OwnMenu({ id, status = 'online', custom }: WorkspaceState['me']) {
  const { commands } = useRecords(accountRecords)
  const setStatus = (next: Account['status']) =>
    void toastFailure(
      settleCommand(commands.setProfile({ id, status: next }, { direct: true })),
      "Couldn't change your status.",
    )
  return (
    <StatusMenu
      status={status}
      custom={custom}
      onStatus={setStatus}
      onCustomStatus={() => openSettings('profile', 'profile-custom')}
      onEditProfile={() => openSettings('profile')}
    />
  )
}
