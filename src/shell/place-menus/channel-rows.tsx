import type { ServerView } from '#src/places/directory/use-server-view.ts'
import type { ChatNativePerson } from '#src/people/looks/chat-person.ts'
import type { ChannelRow } from '../place/channel-row.ts'
import type { ChannelMenuProps } from './channel-menu.tsx'
import { ChannelMenu } from './late-menus.ts'
import { VoiceRoster } from './voice-roster.tsx'

type ChannelRowsInput = Omit<ChannelMenuProps, 'channel' | 'server' | 'guest'> & {
  readonly server: Pick<ServerView, '_id' | 'name' | 'channels' | 'members'>
  readonly me: ChatNativePerson
  readonly unread: readonly string[]
  /** The voice channels with somebody in them. */
  readonly occupied: readonly string[]
  readonly hrefForChannel: (serverId: string, channelId: string) => string
}

/** The channels of the open server as its list shows them. */
export function channelRows(input: ChannelRowsInput): ChannelRow[] {
  const { server, me, unread, occupied, hrefForChannel, ...menu } = input
  const unreadIds = new Set(unread)
  return server.channels.map(channel => {
    const { _id: id, type } = channel
    return {
      ...channel,
      id,
      ...(type !== 'voice' && { href: hrefForChannel(server._id, id) }),
      unread: unreadIds.has(id),
      muted: menu.notify.muted(id),
      menu: <ChannelMenu {...menu} channel={channel} server={server} guest={me.isGuest === true} />,
      ...(occupied.includes(id) && { inVoice: <VoiceRoster channel={channel} /> }),
    }
  })
}
