import type { ViewDefinition } from '../format/view-definition.ts'
import type { ViewsRecord } from '../format/views-record.ts'
import type { OperationPreview } from '../runtime/operation-preview.ts'
import type { Reading } from '../runtime/reading.ts'
import type { ViewsGateway } from '../runtime/views-gateway.ts'

const version = 'a1'.repeat(32)
const child = (id: string) => `/sources/sightings/${id}`

/** Sightings out of a database, which can be searched and renamed. */
export const sightingsView: ViewDefinition = {
  schemaVersion: 1,
  id: 'sightings',
  title: 'Sightings',
  nodeId: 'db',
  form: { words: '' },
  components: [
    { id: 'root', component: 'Stack', children: ['search', 'table'] },
    { id: 'search', component: 'Row', children: ['words', 'find', 'archive', 'export'] },
    { id: 'words', component: 'Input', label: 'Words', value: { '@path': '/form/words' } },
    {
      id: 'find',
      component: 'Button',
      label: 'Search',
      action: { event: { name: 'find', context: { words: { '@path': '/form/words' } } } },
    },
    {
      id: 'archive',
      component: 'Button',
      label: 'Archive',
      action: { event: { name: 'archive', context: { words: { '@path': '/form/words' } } } },
    },
    { id: 'export', component: 'Button', label: 'Export current reading', action: { event: { name: 'export' } } },
    {
      id: 'table',
      component: 'Table',
      caption: 'Latest sightings',
      columns: [
        { label: 'Bird', key: 'bird' },
        { label: 'Seen', key: 'seen', format: 'datetime' },
      ],
      rows: { '@path': child('projections/records') },
    },
  ],
  sources: [
    {
      id: 'sightings',
      nodeId: 'db',
      label: 'Sightings',
      operation: 'inspect',
      input: { table: 'sightings' },
      projections: [{ id: 'records', path: '/rows', fields: { bird: { column: 'bird' }, seen: { column: 'seen' } } }],
    },
  ],
  actions: [
    { id: 'find', sourceId: 'sightings' },
    { id: 'archive', sourceId: 'sightings', capability: { id: 'birds.archive', version } },
    { id: 'export', sourceId: 'sightings', export: 'json' },
  ],
}

/** The project's graph inside of a view. */
export const mapView: ViewDefinition = {
  schemaVersion: 1,
  id: 'map',
  title: 'Where data flow',
  components: [
    {
      id: 'root',
      component: 'Graph',
      label: 'Resources',
      highlightNodeIds: ['db'],
      onSelect: { event: { name: 'graph_select' } },
      onOpen: { event: { name: 'graph_open' } },
    },
  ],
  sources: [],
  actions: [],
}

const READ_AT = Date.UTC(2026, 10, 27, 12, 5)
const birds = ['Grey heron', 'Kingfisher', 'Barn owl']

export const sightingsReading = (words = ''): Reading => ({
  checkedAt: READ_AT,
  data: {},
  binding: 'one',
  refreshAfterMs: 120_000,
  projections: {
    records: birds
      .filter(bird => bird.toLowerCase().includes(words.toLowerCase()))
      .map((bird, hour) => ({ bird, seen: new Date(READ_AT - hour * 3_600_000).toISOString() })),
  },
})

const preview: OperationPreview = {
  proposal: 'once',
  expiresAt: READ_AT + 300_000,
  operation: { id: 'birds.archive', title: 'Archive sightings' },
  target: { nodeId: 'db', name: 'Sightings' },
  submitted: { words: 'owl' },
  related: [{ id: 'api-db', nodeId: 'api', name: 'api', relationship: 'reads / writes', evidence: 'configured' }],
  moreRelated: false,
  impact: 'unknown',
}

/** A gateway to a resource that is really there. */
export function liveGateway(
  record: ViewsRecord = { revision: 4, views: [sightingsView, mapView] },
  own: Partial<ViewsGateway> = {},
): ViewsGateway {
  const { revision } = record
  return {
    value: record,
    loading: false,
    compositionScope: 'one design',
    onRead: async () => sightingsReading(),
    onAction: async (_view, _action, _revision, input) =>
      sightingsReading(typeof input.words === 'string' ? input.words : ''),
    onPreview: async () => preview,
    onCatalog: async nodeId => ({
      revision,
      nodes: [
        {
          nodeId,
          name: 'Sightings',
          available: true,
          actions: [],
          capabilities: [{ id: 'birds.archive', version, title: 'Archive sightings', effect: 'write' }],
        },
      ],
    }),
    onSave: async view => ({
      revision: revision + 1,
      views: [...record.views.filter(({ id }) => id !== view.id), view],
    }),
    onDelete: async viewId => ({ revision: revision + 1, views: record.views.filter(({ id }) => id !== viewId) }),
    ...own,
  }
}
