import { server } from '#modules/server/contract.ts'
import type { AuditEntry } from '#modules/server/data.ts'
import { accounts, shownName } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import type { Deed } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { tellPlace } from './place-lines.ts'

/** Who changed what in a server, oldest first. */
export const auditLog = (store: Store, serverId: string) => store.table<AuditEntry>(`audit ${serverId}`)

/** Keeps what a command did. What was done to a person is also said where everybody reads. */
export function noteDeed(change: Change, userId: string, deed: Deed) {
  const { serverId, kind, by = userId, detail, targetId = '' } = deed
  recordDeed(change, { ...deed, by })
  const account = accounts(change.store).get(targetId)
  if ((kind !== 'moderation' && kind !== 'role') || !account) return
  // Why somebody was banned is for those who read the log.
  const { reason: _, ...told } = detail ?? {}
  const target = shownName(account)
  tellPlace(change, by, `server:${serverId}`, {
    kind: 'moderated',
    text: target,
    data: { action: kind, ...told, target },
  })
}

type Entry = Omit<AuditEntry, 'id' | 'at'>

export function recordDeed({ store, newId, now, publish }: Change, deed: Entry): AuditEntry {
  const actor = accounts(store).get(deed.by)
  const entry = { ...(actor && { byName: shownName(actor) }), ...deed, id: newId(), at: now }
  auditLog(store, deed.serverId).put(entry.id, entry)
  publish(server, 'auditAppended', entry)
  return entry
}
