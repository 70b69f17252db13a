import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { dateTime, id } from '../fields.ts'
import { offeredFreely, onlyBackend } from '../offered.ts'
import { invalidCursor, paging } from '../paging.ts'
import { auditDetails, AuditEntry, AuditExport, AuditPage } from './data.ts'
import { notFound } from './refusals.ts'

const kind = AuditEntry.shape.kind
const filters = {
  kind: kind.optional(),
  since: dateTime.optional(),
  until: dateTime.optional(),
  by: id.optional(),
  targetId: id.optional(),
}
const forModules = {
  reason: 'Only the backend’s own modules and operator feeds record entries here, never a client or a bot.',
}

export const auditCommands = {
  appendAudit: {
    description: 'Record an entry in a server’s audit log for another backend module.',
    consequence: onlyBackend,
    effect: 'write',
    input: z.object({ id, kind, by: id.optional(), ...auditDetails }),
    output: AuditEntry,
    errors: notFound,
    capability: 'server.system',
    tool: forModules,
    cli: forModules,
    emits: ['auditAppended'],
    example: { id: 's-1', kind: 'permission', by: 'a-1', detail: { permission: 'manageEmoji', on: true } },
  },
  exportAuditLog: {
    ...offeredFreely,
    description: 'Export a bounded slice of a server’s audit log, and record the export in the log.',
    consequence: null,
    effect: 'write',
    input: z.object({ id, ...filters, limit: z.int().check(z.gte(1), z.lte(5000)).default(1000) }),
    output: AuditExport,
    errors: notFound,
    capability: 'server.audit',
    emits: ['auditAppended'],
    example: { id: 's-1', since: '2026-11-01T00:00:00.000Z', until: '2026-12-01T00:00:00.000Z' },
  },
  auditLog: {
    ...offeredFreely,
    description: 'Read a server’s audit log, newest first, a page at a time.',
    effect: 'read',
    input: z.object({ id, ...paging({ limit: 20, max: 100 }), ...filters }),
    output: AuditPage,
    errors: { ...notFound, ...invalidCursor },
    capability: 'server.audit',
    example: { id: 's-1', limit: 20 },
  },
} as const satisfies Record<string, CommandSpec>
