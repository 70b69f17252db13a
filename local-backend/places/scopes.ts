import type { Project } from '#modules/project/data.ts'
import { isBlocked } from '../people/blocks.ts'
import { notAllowed } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'
import { isTimedOut, members } from './members.ts'
import { channels, homes, isOpen, seenPlace, seesChannel, servers, setupChats } from './places.ts'
import { projects } from './projects.ts'
import { hasSeat, mayIn } from './rights.ts'

/** Whoever has a seat writes: they change what is kept in a place. The others only talk there. */
export type Right = 'read' | 'talk' | 'write'

/**
 * Whether a person sees a place now, with all that is kept there: a server, a channel, a thread, a direct chat, a
 * project or its board. Whatever shows a place's words asks this when it shows them, since rights are taken away.
 */
export const seesScope = (store: Store, userId: string, scopeId: string): boolean =>
  mayInScope(store, userId, scopeId, 'read')

/**
 * Whether a person may put words or a voice before the others in a place now. Who was timed out only reads, and so does
 * who is blocked by everybody who would hear them: one block closes a chat of two, and a group goes on.
 */
export function maySpeak(store: Store, userId: string, scopeId: string): boolean {
  if (!seesScope(store, userId, scopeId)) return false
  const { kind, id } = partsOf(store, scopeId)
  if (kind === 'server') return !isTimedOut(store, id, userId)
  if (kind === 'project') return !isTimedOut(store, homes(store).get(id) ?? '', userId)
  const place = seenPlace(store, userId, `${kind}:${id}`)
  if (!place) return false
  if ('channel' in place) return !place.channel.archived && !isTimedOut(store, place.channel.serverId, userId)
  // Where people said what a bot should do, nobody says more.
  if (setupChats(store).get(id)) return false
  const others = place.chat.members.filter(member => member.kind === 'person' && member.id !== userId)
  return others.length === 0 || others.some(other => !isBlocked(store, other.id, userId))
}

/**
 * Whether a person may read or change what is kept under a scope. A project and its threads (`p1/thread/t1`) go by
 * their own id. Whoever changes what belongs to a server needs the relation there.
 */
export function mayInScope(
  store: Store,
  userId: string,
  scopeId: string,
  right: Right,
  relation = 'can_manage_server',
): boolean {
  if (right !== 'read' && !maySpeak(store, userId, scopeId)) return false
  const { kind, id } = partsOf(store, scopeId)
  // A server has no talk of its own: who says something there changes what is its own.
  if (right === 'talk' && kind !== 'server') return true
  if (kind === 'project') return isInProject(store, userId, id, right === 'read' ? 'read' : 'write')
  if (kind !== 'server') {
    const place = seenPlace(store, userId, `${kind}:${id}`)
    const isBuilding = right === 'write' && place !== undefined && 'channel' in place
    return place !== undefined && (!isBuilding || hasSeat(store, place.channel.serverId, userId))
  }
  if (!isOpen(servers(store).get(id)) || !members(store, id).get(userId)) return false
  return right === 'read' || mayIn(store, id, userId, relation)
}

/** What is asked in a channel is kept under its bare id, as in a project. */
function partsOf(store: Store, scopeId: string) {
  const [kind = '', id = ''] = scopeId.split(/:(.*)/s)
  if (kind === 'server' || kind === 'channel' || kind === 'dm') return { kind, id } as const
  const isNamed = kind === 'project' || kind === 'board'
  // Nothing else has a kind. Here `c1/x:s1` would pass for the channel, and elsewhere for the server.
  if (id && !isNamed) return { kind: 'channel', id: scopeId } as const
  const [place = ''] = (isNamed ? id : scopeId).split('/', 1)
  return { kind: projects(store).get(place) ? 'project' : 'channel', id: place } as const
}

/** One of a server is seen by whoever sees its channel, and changed by who has a seat there. */
function isInProject(store: Store, userId: string, id: string, right: 'read' | 'write'): boolean {
  const channel = channels(store, homes(store).get(id) ?? '').get(id)
  if (channel && !seesChannel(store, userId, channel)) return false
  if (channel && right === 'write' && !hasSeat(store, channel.serverId, userId)) return false
  const member = projects(store)
    .get(id)
    ?.members.find(known => known.id === userId)
  return member?.rights.includes(right) ?? false
}

/**
 * Whether the server around a place lets somebody do what one of its switches names, such as asking bots. Outside of
 * servers there are no switches.
 */
export function mayAround(store: Store, userId: string, scopeId: string, relation: string): boolean {
  const { kind, id } = partsOf(store, scopeId)
  const serverId = kind === 'server' ? id : homes(store).get(id)
  return serverId === undefined || mayIn(store, serverId, userId, relation)
}

/** A project with the rights that its people have now. */
export function shownProject(store: Store, known: Project): Project {
  const serverId = homes(store).get(known.id)
  const isShort = (userId: string) => serverId !== undefined && !hasSeat(store, serverId, userId)
  const members = known.members.map(member => (isShort(member.id) ? { ...member, rights: ['read' as const] } : member))
  return { ...known, members }
}

/** The project, if the person has the right in it. */
export const projectOf = (store: Store, userId: string, id: string, right: 'read' | 'write'): Project | undefined =>
  projects(store).get(id) && mayInScope(store, userId, id, right) ? projects(store).get(id) : undefined

/** Whether a person may end a project or put others out of it. In a server that is its managers' to do. */
export function managesProject(store: Store, userId: string, id: string): boolean {
  const serverId = homes(store).get(id)
  return mayInScope(store, userId, id, 'write') && (!serverId || mayIn(store, serverId, userId, 'can_manage_server'))
}

type Who = { readonly store: Store; readonly userId: string }

/** Refuses who may not read or change what is kept under a scope. */
export function checkScope({ store, userId }: Who, scopeId: string, right: Right = 'read', relation?: string) {
  if (!mayInScope(store, userId, scopeId, right, relation)) throw notAllowed()
}
