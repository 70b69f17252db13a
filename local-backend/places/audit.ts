import { server } from '#modules/server/contract.ts'
import type { AuditEntry } from '#modules/server/data.ts'
import { accounts, shownName } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'

/** Who changed what in a server, oldest first. */
export const auditLog = (store: Store, serverId: string) => store.table<AuditEntry>(`audit ${serverId}`)

type Deed = Omit<AuditEntry, 'id' | 'at'>

export function recordDeed({ store, newId, now, publish }: Change, deed: Deed): AuditEntry {
  const actor = accounts(store).get(deed.by)
  const entry = { ...(actor && { byName: shownName(actor) }), ...deed, id: newId(), at: now }
  auditLog(store, deed.serverId).put(entry.id, entry)
  publish(server, 'auditAppended', entry)
  return entry
}
