import type { CommandCatalog, ResourceCommand, ResourceCommandsGateway } from '../../views/runtime/resource-commands.ts'

const version = 'c3'.repeat(32)
export const BINDING = 'b7'.repeat(32)
const NOW = Date.UTC(2026, 10, 27, 12, 5)

const closed = (properties: object, required: readonly string[]) => ({
  type: 'object',
  additionalProperties: false,
  properties,
  required,
})

const listKeys: ResourceCommand = {
  id: 'namespaces.keys.list',
  version,
  title: 'List keys',
  description: 'Lists the names of what is stored, without the values.',
  effect: 'read',
  permissionEvidence: { status: 'documented', acceptedAnyOf: ['Storage Read', 'Storage Write'] },
  inputSchema: closed(
    {
      prefix: { type: 'string', title: 'Prefix', description: 'Only names that begin with it.' },
      limit: { type: 'integer', title: 'Most names', minimum: 10, maximum: 1000, default: 100 },
    },
    [],
  ),
}

const addHook: ResourceCommand = {
  id: 'hooks.create',
  version,
  title: 'Add a hook',
  description: 'Tells an address of each change.',
  effect: 'write',
  inputSchema: closed(
    {
      address: { type: 'string', title: 'Address', minLength: 1 },
      events: { title: 'Events', anyOf: [{ const: 'all' }, { const: 'removed' }] },
      hookSecret: { type: 'string', title: 'Secret', default: 'never shown' },
      filters: { type: 'array', title: 'Filters', items: closed({ prefix: { type: 'string' } }, []) },
    },
    ['address', 'events', 'hookSecret'],
  ),
}

const purge: ResourceCommand = {
  id: 'purge',
  version,
  title: 'Remove everything',
  description: '',
  effect: 'write',
  inputSchema: closed({}, []),
  executionPolicy: { mode: 'blocked', reason: 'Removing everything isn’t offered here.', effectEvidence: 'known' },
}

/** What it does, nobody has established. */
const measure: ResourceCommand = {
  id: 'measure',
  version,
  title: 'Measure',
  description: 'Counts what is stored.',
  effect: 'read',
  inputSchema: closed({}, []),
  executionPolicy: { mode: 'allowed', reason: '', effectEvidence: 'unknown' },
}

const unclear: ResourceCommand = { ...measure, id: 'unclear', title: 'Unclear', inputSchema: { type: 'string' } }

export const catalogOf = (
  operations: readonly ResourceCommand[],
  own: Partial<CommandCatalog> = {},
): CommandCatalog => ({
  nodeId: 'db',
  binding: BINDING,
  operations,
  nextOffset: null,
  ...own,
})

const firstPage = [listKeys, addHook, purge, measure, unclear]

/** Reaches a small store that is always there. */
export const liveCommands = (own: Partial<ResourceCommandsGateway> = {}): ResourceCommandsGateway => ({
  async list(_, search, offset) {
    const found = firstPage.filter(({ title }) => title.toLowerCase().includes(search.toLowerCase()))
    return offset > 0 ? catalogOf([listKeys]) : catalogOf(found, { nextOffset: search === '' ? 5 : null })
  },
  history: async nodeId => ({ nodeId, binding: BINDING, checkedAt: NOW, records: [], more: false }),
  run: async () => ({ checkedAt: NOW, data: { keys: ['heron.jpg', 'owl.jpg'], complete: true } }),
  preview: async (nodeId, { id }, { hookSecret, ...submitted }) => ({
    proposal: 'once',
    expiresAt: NOW + 300_000,
    operation: { id, title: firstPage.find(command => command.id === id)?.title ?? id },
    target: { nodeId, name: 'Sightings' },
    submitted: { ...submitted, ...(hookSecret !== undefined && { hookSecret: '[hidden]' }) },
    related: [],
    moreRelated: false,
    impact: 'unknown',
  }),
  ...own,
})
