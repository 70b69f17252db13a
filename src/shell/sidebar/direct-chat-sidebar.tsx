import type { ReactNode } from 'react'
import { directChatRecords } from '#modules/direct-chat/records.ts'
import { serverPlaceId, toastFailure } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { isMac } from '#src/host/platform.ts'
import { openBotChat } from '#src/places/directory/bot-chats.ts'
import { directChatLook } from '#src/places/directory/direct-chat-look.ts'
import { type ServerChannel, useAllChannels } from '#src/places/directory/use-all-channels.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { ChannelListSkeleton } from '../place/channel-list-skeleton.tsx'
import { DirectChatMenu } from '../place-menus/late-menus.ts'
import type { WorkspaceState } from '../workspace/workspace-state.ts'
import { type BotRow, DirectMessageList } from './direct-message-list.tsx'
import type { SidebarWays } from './use-sidebar-ways.ts'

/** What stands in the sidebar in place of a server's channels; nothing while those are there. */
export function directChatSidebar(
  workspace: WorkspaceState,
  ways: SidebarWays,
): ((close: () => void) => ReactNode) | undefined {
  const { sid, server, serverError } = workspace
  if (sid === 'dms') return close => <DirectChats workspace={workspace} ways={ways} onClose={close} />
  if (server) return undefined
  return () => !serverError && <ChannelListSkeleton />
}

type DirectChatsProps = { readonly workspace: WorkspaceState; readonly ways: SidebarWays; readonly onClose: () => void }

function DirectChats({ workspace, ways, onClose }: DirectChatsProps) {
  const { cid, servers, dms = [], ownBots, openRoom, unreadRooms, notify, guest, setDialog, setSwitching } = workspace
  const { client } = useModulesConnection()
  const chats = useRecords(directChatRecords).commands
  const channels = useAllChannels().data ?? []

  const archiveDm = (id: string, archived: boolean) => settleCommand(chats.archive({ id, archived }, { direct: true }))
  const go = (chatId: string) => {
    ways.onDm(chatId)
    onClose()
  }
  async function goToBot(botId: string) {
    const chatId = await toastFailure(openBotChat(client, botId))
    if (chatId !== undefined) go(chatId)
  }
  return (
    <DirectMessageList
      dms={dms.map(dm => {
        const room = `dm:${dm.id}`
        return {
          id: dm.id,
          href: ways.hrefOfDm(dm.id),
          member: directChatLook(dm),
          mark: dm.mark,
          unread: room !== openRoom && unreadRooms.includes(room),
          muted: notify.muted(dm.id),
          menu: (
            <DirectChatMenu
              dm={dm}
              notify={notify}
              guest={guest}
              isBlocked={workspace.isBlocked}
              toggleBlock={workspace.toggleBlock}
              archiveDm={archiveDm}
              setDialog={setDialog}
              onOpenChannel={ways.onOpenChannel}
            />
          ),
        }
      })}
      bots={botRows(ownBots, channels, servers)}
      activeId={cid}
      findKeys={isMac ? '⌘ K' : 'Ctrl K'}
      onSelect={go}
      onPreload={ways.onPreloadDm}
      onBot={id => void goToBot(id)}
      onNew={() => setDialog({ kind: 'newRoom' })}
      onFind={() => {
        onClose()
        setSwitching(true)
      }}
      onFriends={() => {
        ways.onServer('dms')
        onClose()
      }}
      friendsHref={ways.hrefOf('dms')}
      friendsLabel={servers.length > 0 ? 'Friends' : 'Home'}
    />
  )
}

/** The person's bots with where each stays. Two that read the same are listed once. */
export function botRows(...known: Parameters<typeof ownBotRows>): BotRow[] {
  const rows = ownBotRows(...known)
  return [...new Map(rows.toReversed().map(row => [`${row.member.name}\n${row.where}`, row])).values()].toReversed()
}

/** All of the person's bots, with where each stays. */
export function ownBotRows(
  bots: WorkspaceState['ownBots'],
  channels: readonly Pick<ServerChannel, '_id' | 'name' | 'server_name'>[],
  servers: readonly Pick<WorkspaceState['servers'][number], '_id' | 'name'>[],
): BotRow[] {
  const whereIs = (home: string) => {
    const channel = channels.find(({ _id }) => _id === home)
    if (channel) return `#${channel.name} · ${channel.server_name}`
    return servers.find(({ _id }) => serverPlaceId(_id) === home)?.name ?? 'Direct messages'
  }
  return bots.map(({ id, name, home }) => ({
    id,
    member: { name, bot: true, seed: id },
    where: whereIs(home),
  }))
}
