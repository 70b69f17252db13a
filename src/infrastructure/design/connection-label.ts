import type { ResourceNodeType } from './resource-types.ts'

type Types = readonly ResourceNodeType[]

const runsCode: Types = ['service', 'container', 'sandbox', 'workflow', 'state']
const keepsRecords: Types = ['database', 'kv', 'sql', 'vector']
/** Work starts here; it never arrives. */
const entrances: Types = ['domain', 'schedule']

/** What a resource does with the one that it is connected to; nothing where they can't be connected. */
export function connectionLabel(from: ResourceNodeType, to: ResourceNodeType): string | undefined {
  if (from === 'resource' || to === 'resource') return 'connects to'
  if (from === 'domain' && (to === 'website' || to === 'service')) return 'routes to'
  if (from === 'schedule' && (to === 'service' || to === 'workflow')) return 'triggers'
  if (from === 'queue' && to === 'service') return 'delivers to'
  if (from === 'website' && (to === 'service' || to === 'auth')) return 'calls'
  if (!runsCode.includes(from) || entrances.includes(to)) return undefined
  if (to === 'queue') return 'publishes to'
  if (to === 'files') return 'stores files'
  return keepsRecords.includes(to) ? 'reads / writes' : 'calls'
}
