import type { Bot } from '#modules/bot/data.ts'
import type { Channel, ChannelThread } from '#modules/channel/data.ts'
import type { DirectChat } from '#modules/direct-chat/data.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import type { Server } from '#modules/server/data.ts'
import type { Store } from '../server/store.ts'
import { members } from './members.ts'
import { projects } from './projects.ts'
import { isGranted, mayIn } from './rights.ts'

export const servers = (store: Store) => store.table<Server>('servers')
export const channels = (store: Store, serverId: string) => store.table<Channel>(`channels ${serverId}`)
export const threads = (store: Store, serverId: string) => store.table<ChannelThread>(`threads ${serverId}`)
/** The server of each channel and thread. */
export const homes = (store: Store) => store.table<string>('homes')
export const directChats = (store: Store) => store.table<DirectChat>('directChats')
/** Where people said what their bots should do. They stay to be read, and stand in nobody's list. */
export const setupChats = (store: Store) => store.table<DirectChat>('setupChats')

export const bots = (store: Store) => store.table<Bot>('bots')
/** A channel's place by its id alone, as its project's is named: the two are one place. */
export const bareId = (placeId: string) => placeId.replace(/^channel:/, '')

/** Where messages are said. A thread lies in a channel and is seen by whoever sees that. */
export type Place =
  | { readonly id: ChatPlaceId; readonly channel: Channel; readonly thread?: ChannelThread | undefined }
  | { readonly id: ChatPlaceId; readonly chat: DirectChat }

/** The channel of a thread. */
export const parentOf = (place: Place) => ('channel' in place ? place.thread?.parentId : undefined)

/** The place, if the person may see it. */
export function seenPlace(store: Store, userId: string, placeId: string, withDeleted = false): Place | undefined {
  const place = placeAt(store, placeId, withDeleted)
  if (!place) return undefined
  const sees =
    'chat' in place
      ? place.chat.members.some(member => member.id === userId) || isBotOf(store, userId, place.chat)
      : seesChannel(store, userId, place.channel)
  return sees ? place : undefined
}

/** A bot made for a chat of two is no member: that would make a group of it. It is there as long as its maker. */
const isBotOf = (store: Store, id: string, { placeId, members: people }: DirectChat) => {
  const bot = bots(store).get(id)
  const isMadeFor = bot !== undefined && [bot.placeId, ...bot.alsoIn].includes(placeId)
  return isMadeFor && people.length <= 2 && people.some(person => person.id === bot.makerId)
}

/** The place, whoever asks. */
export function placeAt(store: Store, placeId: string, withDeleted = false): Place | undefined {
  const [kind, id = ''] = placeId.split(/:(.*)/s)
  if (kind === 'dm') {
    const chat = directChats(store).get(id) ?? setupChats(store).get(id)
    return chat && { id: `dm:${id}`, chat }
  }
  const serverId = homes(store).get(id)
  if (kind !== 'channel' || !serverId) return undefined
  const thread = threads(store, serverId).get(id)
  const channel = channels(store, serverId).get(thread?.parentId ?? id)
  return channel && (withDeleted || !isDeleted(store, channel)) ? { id: `channel:${id}`, channel, thread } : undefined
}

/** A channel that is put away is deleted, unless a project keeps it to be read. */
const isDeleted = (store: Store, { id, archived }: Channel) => archived && !projects(store).get(id)

export const seesChannel = (store: Store, userId: string, channel: Channel): boolean =>
  isOpen(servers(store).get(channel.serverId)) && isLetIn(store, userId, channel)

/**
 * A channel is for everybody in its server, or for the owner, the admins and who was picked. The bots that people brought
 * there come and go with them.
 */
export function isLetIn(store: Store, userId: string, channel: Channel): boolean {
  const member = members(store, channel.serverId).get(userId)
  if (!member) return false
  if (!channel.private || member.owner || member.roles?.includes('admin')) return true
  if (isGranted(store, member, `channel:${channel.id}`, 'can_view_channel')) return true
  const bot = bots(store).get(userId)
  return bot !== undefined && isBroughtTo(bot, channel) && isLetIn(store, bot.makerId, channel)
}

/** Those whose home is the server are in each of its channels. */
const isBroughtTo = ({ placeId, alsoIn }: Bot, { id, serverId }: Channel): boolean =>
  [placeId, ...alsoIn].some(place => bareId(place) === id || place === `server:${serverId}`)

/** Neither closed by an operator nor put away by its managers, which is how a server is deleted. */
export const isOpen = (server: Server | undefined) => server !== undefined && !server.closed && !server.archived

export function serversOf(store: Store, userId: string): Server[] {
  return [...servers(store).values()].filter(server => isOpen(server) && members(store, server.id).get(userId))
}

/** Every place that somebody may find something unread in. */
export function placesOf(store: Store, userId: string): Place[] {
  const inServers = serversOf(store, userId).flatMap(({ id }) => {
    const seen = [...channels(store, id).values()].filter(
      channel => !channel.archived && seesChannel(store, userId, channel),
    )
    const byId = new Map(seen.map(channel => [channel.id, channel]))
    const inThreads = [...threads(store, id).values()].flatMap(thread => {
      const channel = byId.get(thread.parentId)
      return channel ? { id: `channel:${thread.id}` as const, channel, thread } : []
    })
    return [...seen.map(channel => ({ id: `channel:${channel.id}` as const, channel })), ...inThreads]
  })
  const chats = [...directChats(store).values()].filter(chat => chat.members.some(member => member.id === userId))
  return [...inServers, ...chats.map(chat => ({ id: chat.placeId, chat }))]
}

/** The people who see a place. */
export function peopleIn(store: Store, place: Place): string[] {
  if ('chat' in place) return place.chat.members.filter(({ kind }) => kind === 'person').map(({ id }) => id)
  const { channel } = place
  const people = [...members(store, channel.serverId).values()].filter(({ kind }) => kind === 'person')
  return people.map(({ memberId }) => memberId).filter(id => seesChannel(store, id, channel))
}

/** Whether somebody may take away what others said there, and pin it. */
export const moderates = (store: Store, userId: string, place: Place) =>
  'chat' in place ? false : mayIn(store, place.channel.serverId, userId, 'can_manage_messages')
