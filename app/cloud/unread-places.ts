import { callContract } from '#frontend/live/contract-call.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { isRefusal } from '#frontend/live/rpc-error.ts'
import { wholeList } from '#frontend/live/whole-list.ts'
import { channel } from '#modules/channel/contract.ts'
import { directChat } from '#modules/direct-chat/contract.ts'
import { readState } from '#modules/read-state/contract.ts'
import type { Entry, Notice } from '#modules/read-state/data.ts'
import { server } from '#modules/server/contract.ts'

/** What counts as one: a direct chat, or all unread channels of a server. */
export type UnreadRoom = {
  /** `dm:<chat>`, or the server's id. */
  readonly id: string
  readonly title: string
  /** Opens it: of a server, the channel with the newest notice. */
  readonly path: string
  /** Something there is meant for the person. */
  readonly mention: boolean
}

/** A message that the person should hear of. */
export type NewMessageNotice = {
  readonly room: string
  readonly title: string
  readonly path: string
  /** Milliseconds since 1970. */
  readonly at: number
  readonly author: string
  /** Null in a direct chat. */
  readonly channel: string | null
  readonly text: string
}

export type UnreadPlaces = { readonly rooms: readonly UnreadRoom[]; readonly notices: readonly NewMessageNotice[] }

/** Asks the backend where the person has something unread, and which messages they should hear of. */
export async function readUnreadPlaces(client: ModuleClient): Promise<UnreadPlaces> {
  const [{ items: unread }, { items: servers }, { items: chats }, { items: notices }] = await Promise.all([
    wholeList(cursor => callContract(client, readState, 'mine', { cursor })),
    wholeList(cursor => callContract(client, server, 'mine', { cursor })),
    wholeList(cursor => callContract(client, directChat, 'mine', { cursor })),
    callContract(client, readState, 'notices', {}),
  ])
  const isInChat = ({ placeId }: Entry | Notice) => placeId.startsWith(CHAT)
  const channels = [...unread, ...notices].every(isInChat)
    ? new Map<string, Place>()
    : await channelPlaces(client, servers)
  const chatNames = new Map(chats.map(({ placeId, name }) => [placeId, name]))

  const placeOf: FindPlace = ({ placeId, parentId }) => {
    if (placeId.startsWith(CHAT)) {
      const path = `/channels/dms/${placeId.slice(CHAT.length)}`
      return { room: placeId, title: chatNames.get(placeId), path, channel: null }
    }
    if (parentId === undefined) return channels.get(placeId)
    // A thread opens beside its channel.
    const parent = channels.get(CHANNEL + parentId)
    return parent && { ...parent, path: `${parent.path}?thread=${placeId.slice(CHANNEL.length)}` }
  }
  return { rooms: unreadRooms(unread, notices, placeOf), notices: newMessages(notices, placeOf) }
}

const CHAT = 'dm:'
const CHANNEL = 'channel:'

type Place = {
  readonly room: string
  readonly title?: string | undefined
  readonly path: string
  readonly channel: string | null
}
/** Nothing for a channel that the person no longer sees. */
type FindPlace = (unread: Pick<Entry, 'placeId' | 'parentId'>) => Place | undefined

/** The channels of these servers by their place ids. */
async function channelPlaces(
  client: ModuleClient,
  servers: readonly { readonly id: string; readonly name: string }[],
): Promise<Map<string, Place>> {
  const lists = servers.map(async ({ id: room, name: title }) => {
    const { items } = await callContract(client, channel, 'list', { serverId: room }).catch(noneWhenRefused)
    return items.map(
      ({ id, name }) => [CHANNEL + id, { room, title, path: `/channels/${room}/${id}`, channel: name }] as const,
    )
  })
  return new Map((await Promise.all(lists)).flat())
}

/** A server that refuses is one the person has left. After any other failure, what is unread there would seem read. */
function noneWhenRefused(error: unknown) {
  if (!isRefusal(error)) throw error
  return { items: [] }
}

function unreadRooms(unread: readonly Entry[], notices: readonly Notice[], placeOf: FindPlace): UnreadRoom[] {
  const noticeTimes = new Map(notices.map(({ placeId, at }) => [placeId, Date.parse(at)]))
  const rooms = new Map<string, UnreadRoom>()
  const newest = new Map<string, number>()
  for (const entry of unread) {
    const { placeId, parentId, mentions, level } = entry
    const place = placeOf(entry)
    // Of a thread only what is meant for the person counts: its channel doesn't show the rest as unread either.
    if (!place || (parentId !== undefined && mentions === 0)) continue
    const { room: id, title = 'Direct message', path, channel } = place
    const at = noticeTimes.get(placeId) ?? 0
    const known = rooms.get(id)
    const isNewest = !known || at > (newest.get(id) ?? 0)
    if (isNewest) newest.set(id, at)
    rooms.set(id, {
      id,
      title,
      path: isNewest ? path : known.path,
      mention: known?.mention || mentions > 0 || (channel === null && level === 'all'),
    })
  }
  return [...rooms.values()]
}

const newMessages = (notices: readonly Notice[], placeOf: FindPlace): NewMessageNotice[] =>
  notices.flatMap(notice => {
    const { at, authorName: author, text } = notice
    const place = placeOf(notice)
    return place ? [{ ...place, title: place.title ?? author, at: Date.parse(at), author, text }] : []
  })
