import type { OpsData } from '../console/ops-data.ts'
import { opsSections, type OpsSectionId } from '../console/ops-sections.ts'
import type { OpsTarget } from '../console/ops-values.ts'

type PaletteEntry = {
  readonly value: string
  /** What is shown, and searched. */
  readonly text: string
  readonly leadsTo: { readonly section: OpsSectionId; readonly target?: OpsTarget } | 'audit-log'
}

type PaletteGroup = { readonly label: string; readonly entries: readonly PaletteEntry[] }

/** Of each kind of record. */
const LISTED = 12

/** Where the palette leads: all sections, the audit log, and the first records of each kind. */
export function paletteGroups(data: Pick<OpsData, 'users' | 'servers' | 'tenants'>): readonly PaletteGroup[] {
  const views = opsSections.map(({ id, label }): PaletteEntry => ({
    value: `view ${label}`,
    text: label,
    leadsTo: { section: id },
  }))
  const users = data.users.slice(0, LISTED).map(({ id, handle, name, email }): PaletteEntry => ({
    value: `user ${handle} ${name} ${email}`,
    text: `@${handle} · ${name}`,
    leadsTo: { section: 'users', target: { kind: 'user', id } },
  }))
  const servers = data.servers.slice(0, LISTED).map(({ id, name, ownerHandle }): PaletteEntry => ({
    value: `server ${name} ${ownerHandle} ${id}`,
    text: `${name} · @${ownerHandle}`,
    leadsTo: { section: 'servers', target: { kind: 'server', id } },
  }))
  const tenants = data.tenants.slice(0, LISTED).map(({ id, name, domains, plan }): PaletteEntry => ({
    value: ['tenant', name, ...domains, id].join(' '),
    text: `${name} · ${domains.join(', ') || plan}`,
    leadsTo: { section: 'tenants', target: { kind: 'tenant', id } },
  }))
  const auditLog: PaletteEntry = {
    value: 'audit log history',
    text: 'Open operator audit log',
    leadsTo: 'audit-log',
  }
  return [
    { label: 'Views', entries: [...views, auditLog] },
    { label: 'Users', entries: users },
    { label: 'Servers', entries: servers },
    { label: 'Tenants', entries: tenants },
  ].filter(({ entries }) => entries.length > 0)
}
