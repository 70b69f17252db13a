import type { ActivityPlace } from '#src/host/activity-reporter.tsx'
import type { ChatNativeChannel } from '#src/places/directory/chat-channel.ts'

type Channel = Pick<ChatNativeChannel, '_id' | 'name' | 'type' | 'private' | 'bot_project'>
type Server = {
  readonly _id: string
  readonly name: string
  readonly icon?: string
  readonly channels: readonly Channel[]
}
type Where = {
  readonly server: Server | undefined
  readonly channel: { readonly _id: string } | undefined
  /** A direct chat is open. */
  readonly dm: boolean
  /** The call that the person is in. */
  readonly call:
    | { readonly serverId?: string; readonly serverName?: string; readonly channelId: string; readonly dm?: boolean }
    | undefined
}

/** What others may see of where the person is. The name of a private channel stays in its server. */
export function activityPlaceOf({ server, channel, dm, call }: Where): ActivityPlace {
  const listed = (id: string | undefined) => server?.channels.find(({ _id }) => _id === id)
  if (call) {
    if (call.dm || !call.serverId) return { kind: 'dm' }
    const isHere = server?._id === call.serverId
    return {
      kind: 'voice',
      ...(call.serverName !== undefined && { server: call.serverName }),
      ...(isHere && server.icon && { icon: server.icon }),
      ...(isHere && openly(server, listed(call.channelId))),
    }
  }
  if (dm) return { kind: 'dm' }
  if (!server) return { kind: 'home' }
  const open = listed(channel?._id)
  return {
    kind: open?.bot_project ? 'project' : open?.type === 'forum' ? 'forum' : 'text',
    server: server.name,
    ...(server.icon && { icon: server.icon }),
    ...openly(server, open),
  }
}

const openly = ({ _id: serverId }: Server, channel: Channel | undefined) =>
  channel && !channel.private ? { channel: channel.name, serverId } : {}
