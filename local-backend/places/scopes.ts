import { notAllowed } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'
import { members } from './members.ts'
import { isOpen, seenPlace, servers } from './places.ts'
import { projectOf, projects } from './projects.ts'
import { mayIn } from './rights.ts'

export type Right = 'read' | 'write'

/** Whether a person may see what is kept under a scope: a server, a channel, a direct chat, a project or its board. */
export const seesScope = (store: Store, userId: string, scopeId: string): boolean =>
  mayInScope(store, userId, scopeId, 'read')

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
  const [kind, id = ''] = scopeId.split(/:(.*)/s)
  if (kind === 'server') {
    if (!isOpen(servers(store).get(id)) || !members(store, id).get(userId)) return false
    return right === 'read' || mayIn(store, id, userId, relation)
  }
  if (kind === 'channel' || kind === 'dm') return seenPlace(store, userId, scopeId) !== undefined
  const [place = ''] = (kind === 'project' || kind === 'board' ? id : scopeId).split('/', 1)
  // What is asked in a channel is kept under its bare id, as in a project.
  if (!projects(store).get(place)) return seenPlace(store, userId, `channel:${place}`) !== undefined
  return projectOf(store, userId, place, right) !== undefined
}

type Who = { readonly store: Store; readonly userId: string }

/** Refuses who may not read or change what is kept under a scope. */
export function checkScope({ store, userId }: Who, scopeId: string, right: Right = 'read', relation?: string) {
  if (!mayInScope(store, userId, scopeId, right, relation)) throw notAllowed()
}
