import type { IconName } from '#design/icons/icon.tsx'
import { cloudProductAreas } from './cloud-product-areas.ts'
import { samples } from './setting-samples.ts'

/** What a new resource of a type is called, what it is for, and what its one main setting holds. */
export type ResourceType = {
  readonly type: ResourceNodeType
  readonly label: string
  readonly group: string
  readonly description: string
  readonly provider: string
  readonly field: string
  readonly defaultValue: string
}

/** In the order in which catalogs and suggestions list them. */
const designedTypes = [
  {
    type: 'website',
    label: 'Website',
    group: 'Compute',
    description: 'Your app in the browser.',
    provider: 'Workers · static assets',
    field: 'Build output',
    defaultValue: 'dist',
  },
  {
    type: 'service',
    label: 'Backend service',
    group: 'Compute',
    description: 'API routes and application logic.',
    provider: 'Workers',
    field: 'Entry file',
    defaultValue: 'src/index.ts',
  },
  {
    type: 'container',
    label: 'Container',
    group: 'Compute',
    description: 'Run a packaged process.',
    provider: 'Containers',
    field: 'Dockerfile',
    defaultValue: './Dockerfile',
  },
  {
    type: 'sandbox',
    label: 'Code sandbox',
    group: 'Compute',
    description: 'An isolated place to run code.',
    provider: 'Sandbox',
    field: 'Idle timeout (seconds)',
    defaultValue: '300',
  },
  {
    type: 'database',
    label: 'SQL database',
    group: 'Data',
    description: 'Structured, persistent app data.',
    provider: 'D1',
    field: 'Binding name',
    defaultValue: 'DB',
  },
  {
    type: 'files',
    label: 'File storage',
    group: 'Data',
    description: 'Photos, images, uploads and documents.',
    provider: 'R2',
    field: 'Binding name',
    defaultValue: 'FILES',
  },
  {
    type: 'kv',
    label: 'Key-value store',
    group: 'Data',
    description: 'Cached settings and small, read-heavy values.',
    provider: 'Workers KV',
    field: 'Binding name',
    defaultValue: 'KV',
  },
  {
    type: 'vector',
    label: 'Vector index',
    group: 'Data',
    description: 'Search by meaning and similarity.',
    provider: 'Vectorize',
    field: 'Dimensions',
    defaultValue: '768',
  },
  {
    type: 'sql',
    label: 'External database',
    group: 'Data',
    description: 'Connect an existing SQL database.',
    provider: 'Hyperdrive',
    field: 'Secret reference',
    defaultValue: 'DATABASE_URL',
  },
  {
    type: 'queue',
    label: 'Queue',
    group: 'Background work',
    description: 'Buffer work and retry failed jobs.',
    provider: 'Queues',
    field: 'Maximum retries',
    defaultValue: '3',
  },
  {
    type: 'workflow',
    label: 'Workflow',
    group: 'Background work',
    description: 'Coordinate durable, multi-step work.',
    provider: 'Workflows',
    field: 'Class name',
    defaultValue: 'AppWorkflow',
  },
  {
    type: 'schedule',
    label: 'Schedule',
    group: 'Background work',
    description: 'Start work on a recurring schedule.',
    provider: 'Cron Triggers',
    field: 'Cron expression (UTC)',
    defaultValue: '0 * * * *',
  },
  {
    type: 'state',
    label: 'Stateful service',
    group: 'Realtime',
    description: 'Shared state and live connections.',
    provider: 'Durable Objects',
    field: 'Class name',
    defaultValue: 'Room',
  },
  {
    type: 'calls',
    label: 'Audio & video',
    group: 'Realtime',
    description: 'Real-time calls and media routing.',
    provider: 'Realtime SFU',
    field: 'Secret reference',
    defaultValue: 'CALLS_API_KEY',
  },
  {
    type: 'turn',
    label: 'TURN relay',
    group: 'Realtime',
    description: 'Connect peers across restricted networks.',
    provider: 'Realtime TURN',
    field: 'Credential lifetime (seconds)',
    defaultValue: '3600',
  },
  {
    type: 'model',
    label: 'AI model',
    group: 'AI',
    description: 'Run inference from your application.',
    provider: 'Workers AI',
    field: 'Model ID',
    defaultValue: '@cf/meta/llama-3.1-8b-instruct',
  },
  {
    type: 'gateway',
    label: 'AI gateway',
    group: 'AI',
    description: 'Manage model traffic and observability.',
    provider: 'AI Gateway',
    field: 'Gateway name',
    defaultValue: 'app-ai',
  },
  {
    type: 'browser',
    label: 'Browser',
    group: 'Compute',
    description: 'Render pages and automate a browser.',
    provider: 'Browser Rendering',
    field: 'Binding name',
    defaultValue: 'BROWSER',
  },
  {
    type: 'domain',
    label: 'Domain',
    group: 'Access & integrations',
    description: 'A public address for your app.',
    provider: 'Custom Domains',
    field: 'Hostname',
    defaultValue: samples.domain,
  },
  {
    type: 'auth',
    label: 'Authentication',
    group: 'Access & integrations',
    description: 'Sign-in and session management.',
    provider: 'App feature · Better Auth',
    field: 'Sign-in method',
    defaultValue: 'Email link',
  },
  {
    type: 'external',
    label: 'External API',
    group: 'Access & integrations',
    description: 'A service outside your platform.',
    provider: 'External service',
    field: 'Base URL',
    defaultValue: samples.external,
  },
  {
    type: 'email',
    label: 'Email',
    group: 'Access & integrations',
    description: 'Send app notifications.',
    provider: 'Email integration',
    field: 'Sender address',
    defaultValue: samples.email,
  },
] as const

export type ResourceNodeType = (typeof designedTypes)[number]['type'] | 'resource'

export const resourceTypes: readonly ResourceType[] = designedTypes

const discovered: ResourceType = {
  type: 'resource',
  label: 'Resource',
  group: 'Connected resources',
  description: 'A resource discovered in your app.',
  provider: '',
  field: '',
  defaultValue: '',
}

export const resourceNodeTypes: readonly ResourceNodeType[] = [...designedTypes.map(({ type }) => type), 'resource']

const infoByType = new Map<string, ResourceType>([...resourceTypes, discovered].map(info => [info.type, info]))

export function resourceTypeInfo(type: string): ResourceType {
  const info = infoByType.get(type)
  if (!info) throw new Error(`Unknown resource type: ${type}`)
  return info
}

export const resourceTypeIcon: Readonly<Record<ResourceNodeType, IconName>> = {
  website: 'globe',
  service: 'fileCode',
  container: 'model',
  sandbox: 'model',
  database: 'database',
  files: 'files',
  kv: 'database',
  vector: 'database',
  sql: 'database',
  queue: 'grid',
  workflow: 'route',
  schedule: 'schedule',
  state: 'fileCode',
  calls: 'share',
  turn: 'share',
  model: 'brain',
  gateway: 'brain',
  browser: 'globe',
  domain: 'globe',
  auth: 'shield',
  external: 'link',
  email: 'message',
  resource: 'grid',
}

const areaLabels = new Map(cloudProductAreas.map(({ id, label }) => [id, label]))

type Labelled = {
  readonly type: string
  readonly kind?: string
  readonly runtime?: { readonly cloudflare?: { readonly product: string } }
}

/** The type as people read it; a discovered resource is named after its area of the provider. */
export function nodeLabel({ type, kind, runtime }: Labelled): string {
  if (type !== discovered.type) return resourceTypeInfo(type).label
  const area = runtime?.cloudflare?.product ?? kind
  return area === undefined ? discovered.label : (areaLabels.get(area) ?? area)
}
