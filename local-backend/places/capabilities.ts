import { ownerRelations } from '#modules/capability/relations.ts'
import type { Store } from '../server/store.ts'
import { members, rankOf } from './members.ts'
import { bots, channels, homes, seesChannel } from './places.ts'
import { grantKey, grants, idOf, mayIn, paysFor } from './rights.ts'
import { projectOf, seesScope } from './scopes.ts'

const SPENDING = 'can_spend_server_credits'

/** The relations of each type of object. A server and a project have a wallet. */
const MODEL: Readonly<Record<string, ReadonlySet<string>>> = {
  server: new Set([...ownerRelations, 'seat']),
  channel: new Set(['can_view_channel']),
  project: new Set([SPENDING]),
  user: new Set(['can_ask']),
}
/** Nobody holds these as one of many. */
const PERSONAL = new Set(['seat', 'can_ask'])

type Tuple = { readonly scopeId: string; readonly object: string; readonly relation: string }

export const isRelation = ({ object, relation }: Omit<Tuple, 'scopeId'>) =>
  MODEL[typeOf(object)]?.has(relation) ?? false

/** Persons and bots hold relations themselves; all members of a server, or all of a role, hold most of them. */
export function canHold({ scopeId, relation }: Tuple, subject: string): boolean {
  if (/^user:[^#]+$/.test(subject)) return true
  const [of, role = ''] = subject.split('#')
  return of === scopeId && /^(?:member|moderator|admin|billing_admin)$/.test(role) && !PERSONAL.has(relation)
}

/** Whoever sees a scope may ask about what lies in it, and about nothing else. */
const liesIn = (store: Store, { scopeId, object }: Tuple) =>
  typeOf(object) === 'channel'
    ? `server:${homes(store).get(idOf(object))}` === scopeId
    : typeOf(object) === 'user' || object === scopeId

/** Whether somebody holds a relation, by a grant or by what they are. */
export function holds(store: Store, actorId: string, tuple: Tuple): boolean {
  if (!liesIn(store, tuple)) return false
  const { scopeId, object, relation } = tuple
  const id = idOf(object)
  const isGranted = grants(store, scopeId).get(grantKey({ object, relation, subject: `user:${actorId}` })) !== undefined
  switch (typeOf(object)) {
    case 'server':
      return relation === 'seat' ? isGranted : mayIn(store, id, actorId, relation)
    case 'channel': {
      const channel = channels(store, homes(store).get(id) ?? '').get(id)
      return channel !== undefined && seesChannel(store, actorId, channel)
    }
    case 'project':
      return isGranted || projectOf(store, actorId, id, 'write') !== undefined
    default:
      return isGranted || bots(store).get(id)?.makerId === actorId
  }
}

/** Whether somebody may give a relation to a subject, or take it back. */
export function mayGrant(store: Store, userId: string, tuple: Tuple, subject?: string): boolean {
  if (!liesIn(store, tuple)) return false
  const { scopeId, object, relation } = tuple
  const serverId = idOf(scopeId)
  switch (typeOf(object)) {
    case 'project':
      return projectOf(store, userId, idOf(object), 'write') !== undefined
    case 'channel':
      // Nobody lets themselves in.
      return mayIn(store, serverId, userId, 'can_manage_channels') && seesScope(store, userId, object)
    case 'user':
      if (!seesScope(store, userId, scopeId)) return false
      return bots(store).get(idOf(object))?.makerId === userId || mayIn(store, serverId, userId, 'can_manage_bots')
  }
  const pays = paysFor(store, serverId, userId)
  if (relation === 'seat' || (relation === SPENDING && pays)) return pays
  // Nobody gives what they don't hold, nor to who ranks as high.
  if (!mayIn(store, serverId, userId, 'can_manage_roles') || !mayIn(store, serverId, userId, relation)) return false
  return rankOf(members(store, serverId).get(userId)) > rankOfSubject(store, serverId, subject)
}

function rankOfSubject(store: Store, serverId: string, subject = ''): number {
  const person = /^user:(.+)$/s.exec(subject)?.[1]
  if (person) return rankOf(members(store, serverId).get(person))
  return subject.endsWith('#moderator') ? 1 : 0
}

const typeOf = (object: string) => object.split(':', 1)[0] ?? ''
