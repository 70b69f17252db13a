import type { ServerView } from '#src/places/directory/use-server-view.ts'
import { shownName, type ChatNativePerson } from '#src/people/looks/chat-person.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import type { ChannelRow } from '../place/channel-row.ts'
import type { ChannelMenuProps } from './channel-menu.tsx'
import { ChannelMenu } from './late-menus.ts'
import { VoiceRoster } from './voice-roster.tsx'

type Roster = readonly { readonly id: string; readonly name: string }[]
type ChannelRowsInput = Omit<ChannelMenuProps, 'channel' | 'server' | 'guest'> & {
  readonly server: Pick<ServerView, '_id' | 'name' | 'channels' | 'members'>
  readonly me: ChatNativePerson
  readonly unread: readonly string[]
  /** Who is in each voice channel. */
  readonly rosterOf: (channelId: string) => Roster
  /** The voice channel that the person is in. */
  readonly connectedTo: string | undefined
  readonly hrefForChannel: (serverId: string, channelId: string) => string
}

/** The channels of the open server as its list shows them. */
export function channelRows(input: ChannelRowsInput): ChannelRow[] {
  const { server, me, unread, rosterOf, connectedTo, hrefForChannel, ...menu } = input
  const unreadIds = new Set(unread)
  const lookOf = ({ id, name }: Roster[number]) => ({
    ...memberLook(server.members.find(member => member.id === id) ?? { id, name }),
    id,
  })
  return server.channels.map(channel => {
    const { _id: id, type } = channel
    const roster = withMe(rosterOf(id), connectedTo === id ? me : undefined)
    return {
      ...channel,
      id,
      ...(type !== 'voice' && { href: hrefForChannel(server._id, id) }),
      unread: unreadIds.has(id),
      muted: menu.notify.muted(id),
      menu: <ChannelMenu {...menu} channel={channel} server={server} guest={me.isGuest === true} />,
      ...(roster.length > 0 && { inVoice: <VoiceRoster people={roster.map(lookOf)} /> }),
    }
  })
}

/** Whoever has just joined sees themselves before the others do. */
const withMe = (roster: Roster, me: ChatNativePerson | undefined): Roster =>
  !me || roster.some(({ id }) => id === me.id) ? roster : [...roster, { id: me.id, name: shownName(me) }]
