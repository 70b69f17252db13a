import { isServerPage, type ServerPage } from '#src/navigation/place-ref.ts'
import type { ChatNativeChannel } from '#src/places/directory/chat-channel.ts'

/** The address and what is known of where it leads. */
export type PlaceView = {
  readonly sid?: string
  readonly cid?: string
  /** Null: it isn't there for this person. */
  readonly server?: PlaceServer | null
  /** Why the service closed it. */
  readonly closed?: string
  /** In the order of the person's list. */
  readonly serverIds?: readonly string[]
  /** Whether this page of the server is offered; undefined while nobody knows. */
  readonly isPageOn: (page: ServerPage) => boolean | undefined
  readonly isJustCreated: (channelId: string) => boolean
  readonly lastPlaceOf: (serverId: string) => string | undefined
}
type PlaceServer = { readonly name: string; readonly channels: readonly PlaceChannel[] }
type PlaceChannel = Pick<ChatNativeChannel, '_id' | 'name' | 'type' | 'bot_project'>

/** What is kept from one place to the next. */
export type PlaceMemory = {
  /** The last server that was really there, with the channel in which the person stood last. */
  readonly was?: Standing
  /** Servers that refused the person, as long as the list still has them. */
  readonly unavailable: ReadonlySet<string>
}

type Standing = {
  readonly sid: string
  readonly serverName: string
  readonly channel?: Pick<PlaceChannel, '_id' | 'name'>
}

export type PlaceSteps = {
  readonly memory: PlaceMemory
  readonly forget?: string
  readonly remember?: readonly [serverId: string, place: string]
  /** What was lost. */
  readonly notice?: string
  /** The server or channel. */
  readonly lost?: string
  /** A server to open, with the place in it; or one of the two homes. */
  readonly redirect?: '/' | '/channels/dms' | readonly [serverId: string, place?: string]
}

/** What an address calls for: a place to remember, news of one that is gone, and a better address. */
export function placeSteps(before: PlaceMemory, view: PlaceView): PlaceSteps {
  const { sid, cid, server, closed } = view
  const isGone = server === null || closed !== undefined
  const unavailable = refusedServers(before.unavailable, view)
  const place = server ? findPlace(server, cid, view) : undefined
  const lost = lostPlace(before.was, view)
  const next = lost ? { unavailable } : { ...before, unavailable }
  return {
    memory: sid && server && place ? { ...next, was: standingIn(next.was, sid, server, place) } : next,
    ...(isGone && sid && { forget: sid }),
    ...(sid && place && { remember: [sid, place.id] }),
    ...(lost && { notice: lost.notice, lost: lost.id }),
    redirect: betterPlace(view, unavailable),
  }
}

/** On a page of the server, the channel that was open before still counts. */
function standingIn(was: PlaceMemory['was'], sid: string, { name }: PlaceServer, { channel }: FoundPlace): Standing {
  if (!channel && was?.sid === sid) return was
  return { sid, serverName: name, ...(channel && { channel }) }
}

function refusedServers(before: ReadonlySet<string>, { sid, server, serverIds }: PlaceView): ReadonlySet<string> {
  const refused = new Set(before)
  if (sid && server) refused.delete(sid)
  if (sid && server === null) refused.add(sid)
  // Once the list lacks it, a server that comes back is one that the person has joined again.
  if (serverIds) for (const id of refused) if (!serverIds.includes(id)) refused.delete(id)
  return refused
}

/** Voice channels are joined, never opened. */
const isOpenable = ({ type }: PlaceChannel) => type !== 'voice'

type FoundPlace = { readonly id: string; readonly channel?: PlaceChannel }

/** The channel or page of this id; null while nobody knows whether the page is offered. */
function findPlace(
  { channels }: PlaceServer,
  id: string | undefined,
  { isPageOn }: Pick<PlaceView, 'isPageOn'>,
): FoundPlace | null | undefined {
  if (isServerPage(id)) {
    const isOn = isPageOn(id)
    return isOn === undefined ? null : isOn ? { id } : undefined
  }
  const channel = channels.find(({ _id }) => _id === id)
  return channel && isOpenable(channel) ? { id: channel._id, channel } : undefined
}

function lostPlace(was: PlaceMemory['was'], view: PlaceView) {
  const { sid, cid, server, closed } = view
  if (!was || was.sid !== sid) return undefined
  if (closed !== undefined) return { id: sid, notice: closed }
  if (server === null) return { id: sid, notice: `You're no longer in ${was.serverName}` }
  const { channel } = was
  if (!server || !channel || channel._id !== cid || findPlace(server, cid, view)) return undefined
  return { id: cid, notice: channelGone(channel.name) }
}

export const channelGone = (name: string): string => `#${name} is gone: it was deleted or made private`

function betterPlace(view: PlaceView, refused: ReadonlySet<string>): PlaceSteps['redirect'] {
  const { sid, cid, server, serverIds, isJustCreated, lastPlaceOf } = view
  if (!sid) {
    const first = serverIds?.find(id => !refused.has(id))
    if (first !== undefined) return [first]
    return serverIds && '/channels/dms'
  }
  if (server === null) return '/'
  if (!server || findPlace(server, cid, view) !== undefined || (cid && isJustCreated(cid))) return undefined
  const last = lastPlaceOf(sid)
  if (last !== undefined && last !== cid && findPlace(server, last, view) !== undefined) return [sid, last]
  const openable = server.channels.filter(isOpenable)
  const first = openable.find(({ type, bot_project }) => type === 'text' && !bot_project) ?? openable[0]
  return first && [sid, first._id]
}
