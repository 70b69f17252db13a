import type { server } from '#modules/server/contract.ts'
import type { AuditEntry } from '#modules/server/data.ts'
import { auditLog, recordDeed } from '../places/audit.ts'
import { notAllowed } from '../server/endpoint.ts'
import type { Handlers } from '../server/handlers.ts'
import { pageOf } from '../server/paging.ts'
import { managedServer } from './server-access.ts'

type Filter = { kind?: string; since?: string; until?: string; by?: string; targetId?: string }

export const auditHandlers: Pick<Handlers<typeof server>, 'appendAudit' | 'exportAuditLog' | 'auditLog'> = {
  // The backend's own modules record their entries without a command.
  appendAudit() {
    throw notAllowed()
  },

  exportAuditLog({ id, limit, ...filter }, context) {
    managedServer(context, id, 'can_view_audit_log')
    const found = [...auditLog(context.store, id).values()].filter(entry => fits(entry, filter)).reverse()
    const items = found.slice(0, limit)
    const { since: from, until: to } = filter
    const detail = { rows: items.length, ...(from && { from }), ...(to && { to }) }
    const entry = recordDeed(context, { serverId: id, kind: 'export', by: context.userId, detail })
    return { items, truncated: found.length > limit, entry }
  },

  auditLog({ id, cursor, limit, ...filter }, context) {
    managedServer(context, id, 'can_view_audit_log')
    const page = pageOf(
      {
        list: `audit ${id} ${JSON.stringify(filter)}`,
        rows: [...auditLog(context.store, id).values()].filter(entry => fits(entry, filter)),
        keyOf: entry => `${entry.at} ${entry.id}`,
        newestFirst: true,
      },
      { cursor, limit },
    )
    if (!page) throw context.refuse('INVALID_CURSOR')
    return page
  },
}

function fits(entry: AuditEntry, { kind, since, until, by, targetId }: Filter): boolean {
  // Times may be written with or without fractions of a second.
  const at = Date.parse(entry.at)
  if ((since && at < Date.parse(since)) || (until && at > Date.parse(until))) return false
  return (!kind || entry.kind === kind) && (!by || entry.by === by) && (!targetId || entry.targetId === targetId)
}
