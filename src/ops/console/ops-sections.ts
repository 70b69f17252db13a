import type { IconName } from '#design/icons/icon.tsx'
import type { OpsData } from './ops-data.ts'

type OpsSection = {
  readonly id: string
  readonly label: string
  readonly subtitle: string
  readonly icon: IconName
  readonly group: 'top' | 'operations' | 'support'
}

export type OpsSectionId = (typeof opsSections)[number]['id']
export const opsSections = [
  { id: 'overview', label: 'Overview', subtitle: 'Live production pulse', icon: 'grid', group: 'top' },
  {
    id: 'health',
    label: 'Errors & Health',
    subtitle: 'Production exceptions, post-merge triage, and 24h probes',
    icon: 'activity',
    group: 'operations',
  },
  {
    id: 'billing',
    label: 'Billing & Quotas',
    subtitle: 'Reconciliation, monthly voice caps, and signup limits',
    icon: 'wallet',
    group: 'operations',
  },
  {
    id: 'growth',
    label: 'Growth',
    subtitle: 'PostHog site visitors, referrers, and account activation',
    icon: 'arrowUpRight',
    group: 'operations',
  },
  {
    id: 'flags',
    label: 'Flags',
    subtitle: 'Runtime operational flags and Flagship bindings',
    icon: 'flag',
    group: 'operations',
  },
  { id: 'users', label: 'Users', subtitle: 'Customer support directory', icon: 'person', group: 'support' },
  {
    id: 'servers',
    label: 'Servers',
    subtitle: 'Customer workspaces and SFU voice caps',
    icon: 'server',
    group: 'support',
  },
  {
    id: 'tenants',
    label: 'Tenants',
    subtitle: 'Organizations, domains, and billing entitlements',
    icon: 'globe',
    group: 'support',
  },
] as const satisfies readonly OpsSection[]

/** An address that names no section shows the overview. */
export const normalizeSection = (id: string | undefined): OpsSectionId =>
  opsSections.find(section => section.id === id)?.id ?? 'overview'

/** What stands beside a section in the sidebar. What waits for somebody is only told when there is any. */
export function sectionCount(id: OpsSectionId, data: OpsData | undefined): number | undefined {
  if (!data) return undefined
  switch (id) {
    case 'overview':
      return data.overview.attention.length || undefined
    case 'health':
      return data.overview.openErrors || undefined
    case 'flags':
    case 'users':
    case 'servers':
    case 'tenants':
      return data[id].length
    default:
      return undefined
  }
}
