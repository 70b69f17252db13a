import { infrastructure } from '#modules/infrastructure/contract.ts'
import type { Sample } from './parts.ts'

const source = 'Added on canvas'
const COLUMN = 320
const ROW = 140

const resource = (id: string, type: string, name: string, setting: string, column: number, row: number) => ({
  id,
  type,
  name,
  setting,
  source,
  x: 60 + column * COLUMN,
  y: 60 + row * ROW,
})

const connection = (from: string, to: string, label: string) =>
  ({ id: `${from}-${to}`, from, to, label, evidence: 'draft' }) as const

const GRAPH = {
  nodes: [
    resource('site', 'website', 'Map in the browser', 'dist', 0, 1),
    resource('api', 'service', 'Sync', 'src/index.ts', 1, 1),
    resource('finds', 'database', 'Finds', 'DB', 2, 0),
    resource('photos', 'files', 'Photos', 'FILES', 2, 1),
    resource('thumbnails', 'queue', 'Thumbnails', '3', 2, 2),
    resource('nightly', 'schedule', 'Tide times', '0 0 * * *', 0, 2),
  ],
  edges: [
    connection('site', 'api', 'calls'),
    connection('api', 'finds', 'reads / writes'),
    connection('api', 'photos', 'stores files'),
    connection('api', 'thumbnails', 'publishes to'),
    connection('nightly', 'api', 'triggers'),
  ],
}

/** A saved view that shows a part of the design. */
const PHOTOS_VIEW = {
  schemaVersion: 1,
  id: 'photos',
  title: 'The way of a photo',
  components: [
    { id: 'root', component: 'Stack', children: ['about', 'map'] },
    { id: 'about', component: 'Text', text: 'From the map to its file, and to the small pictures made of it.' },
    {
      id: 'map',
      component: 'Graph',
      label: 'Photos',
      nodeIds: ['site', 'api', 'photos', 'thumbnails'],
      highlightNodeIds: ['photos'],
      onSelect: { event: { name: 'graph_select' } },
      onOpen: { event: { name: 'graph_open' } },
    },
  ],
  sources: [],
  actions: [],
}

/** What the project runs on. */
export function fillInfrastructure({ call, projectId: placeId, idOf, hoursAgo }: Sample) {
  call(idOf('jonas'), infrastructure, 'save', { placeId, version: 0, graph: GRAPH }, hoursAgo(150))
  call(idOf('jonas'), infrastructure, 'saveView', { placeId, revision: 0, view: PHOTOS_VIEW }, hoursAgo(149))
}
