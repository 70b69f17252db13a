import { account as contract } from '#modules/account/contract.ts'
import type { Change } from '../server/change.ts'
import type { Table } from '../server/store.ts'
import { accounts } from './accounts.ts'
import { blocks } from './blocks.ts'
import { notifyPrefs } from './notify-prefs.ts'
import { removePassword } from './passwords.ts'
import { closeSessions } from './sessions.ts'

/** Takes away all that is stored about a person. What they said stays, under the name that it carries. */
export function eraseAccount({ store, now, publish }: Change, id: string, removedBy: string) {
  const known = accounts(store).get(id)
  const removed = empty(blocks(store, id)) + empty(notifyPrefs(store, id)) + (known ? 1 : 0)
  accounts(store).remove(id)
  removePassword(store, id)
  const result = { id, authId: known?.authId, removed, removedBy, removedAt: now }
  publish(contract, 'removed', result)
  closeSessions(store, id)
  return result
}

function empty(table: Table<unknown>): number {
  const keys = Array.from(table.entries(), ([key]) => key)
  for (const key of keys) table.remove(key)
  return keys.length
}
