import type { DesignNode } from '../../design/design-graph.ts'
import type { CloudflareConnection, DiscoveryPage } from '../cloudflare-account/cloudflare-connection.ts'

type Binding = NonNullable<NonNullable<DesignNode['runtime']>['cloudflare']>

/** A resource of the account, at what the provider's addresses need. */
export const accountNode = (id: string, binding: Partial<Binding>): DesignNode => ({
  id,
  type: 'service',
  name: id,
  setting: '',
  source: 'Found in the account',
  x: 0,
  y: 0,
  runtime: {
    appId: 'cloudflare:e1',
    resourceId: id,
    cloudflare: { environmentId: 'e1', principal: 'mara', product: 'workers', path: { account_id: 'a1' }, ...binding },
  },
})

const worker = (name: string) => accountNode(name, { path: { account_id: 'a1', script_name: name } })

export const discoveryPage = (names: readonly string[], own: Partial<DiscoveryPage> = {}): DiscoveryPage => ({
  graph: { nodes: [...names.map(worker), accountNode('all workers', {})], edges: [] },
  checked: 1,
  total: 2,
  warnings: [],
  queries: names.length,
  nextOffset: null,
  ...own,
})

/** An account with four workers on two pages. */
export const liveAccount = (own: Partial<CloudflareConnection> = {}): CloudflareConnection => ({
  connect: async () => null,
  check: async () => ({ name: 'Mara Lindqvist' }),
  accounts: async () => ({ accounts: [{ id: 'a1', name: 'Tidepool' }], more: false }),
  discover: async (_, offset) =>
    offset === 0
      ? discoveryPage(['map', 'sync'], { nextOffset: 1, warnings: ['Queues could not be read.'] })
      : discoveryPage(['thumbnails', 'tides'], { checked: 2 }),
  select: async () => {},
  resources: [{ id: 'photos', name: 'photos', kind: 'r2' }],
  ...own,
})
