import type { Store } from '../server/store.ts'
import { members } from './members.ts'
import { isOpen, seenPlace, servers } from './places.ts'
import { projectOf } from './projects.ts'

/** Whether a person may see what is kept under a scope: a server, a channel, a direct chat, a project or its board. */
export function seesScope(store: Store, userId: string, scopeId: string): boolean {
  const [kind, id = ''] = scopeId.split(/:(.*)/s)
  if (kind === 'server') return isOpen(servers(store).get(id)) && members(store, id).get(userId) !== undefined
  if (kind === 'project' || kind === 'board') return projectOf(store, userId, id, 'read') !== undefined
  return seenPlace(store, userId, scopeId) !== undefined
}
