import { expect, test } from 'vitest'
import type { ProjectInfrastructure } from '#modules/infrastructure/data.ts'
import { connection, draftOf, provenance, resource, shop } from '../testing/designs.ts'
import { hasUnsavedChanges } from './design-draft.ts'
import { type DesignGraph, type DesignNode, emptyDesignGraph } from './design-graph.ts'
import { designerStartState, normalizeInfrastructureRecord } from './design-record.ts'
import { type DesignAction, designReducer } from './design-reducer.ts'
import { mergeDesignDraft, mergeDiscoveredGraph, updateDesignDraft } from './draft-changes.ts'
import { reconcileEdgeEvidence } from './edge-evidence.ts'
import { joinDesigns } from './join-designs.ts'
import { repositoryScanStatus, scanStalled } from './repository-scan.ts'

const stored = { placeId: 'p-1', graph: shop, version: 3, updatedAt: 0, updatedBy: 'mara' }
const scan = { status: 'scanning', fingerprint: '', token: 't', startedAt: 1000 } as const
const result = {
  status: 'supported',
  graph: shop,
  repository: 'tidepool/map',
  revision: 'abc',
  checkedAt: 5,
  summary: 'Found three.',
  warnings: ['One is odd.', 'One is old.'],
} as const
const read = (record: Partial<ProjectInfrastructure> = {}) =>
  normalizeInfrastructureRecord({ ...stored, ...record }, { canEdit: true })

const renamed = designReducer(draftOf(shop), { type: 'configure', id: 'web', name: 'Shop', setting: 'dist' })
const resaved = { graph: renamed.graph, version: 4 }

test('edits that were made during a save wait for the next one', () => {
  const later = designReducer(renamed, { type: 'move', id: 'db', x: 1, y: 1 })
  const change = { type: 'persisted', base: renamed, submitted: renamed.graph, result: resaved } as const
  expect(updateDesignDraft(later, change)).toEqual({ ...later, saved: renamed.graph, revision: 4 })
  expect(updateDesignDraft(renamed, change)).toEqual(draftOf(renamed.graph, { revision: 4 }))
})

test('the own design is one undo away when a newer one was loaded', () => {
  const newer = { graph: { nodes: [resource('other', 'kv')], edges: [] }, version: 9 }
  const loaded = updateDesignDraft(undefined, { type: 'reload', base: renamed, result: newer })
  expect(loaded).toMatchObject({ graph: newer.graph, saved: newer.graph, revision: 9 })
  expect(designReducer(loaded, { type: 'undo' }).graph).toEqual(renamed.graph)
})

const [web, api, db] = shop.nodes
const at = { x: 640, y: 160 }
const add = (id: string): DesignAction => ({ type: 'add', resource: resource(id, 'queue', at) })
const connect = (from: string, to: string): DesignAction => ({ type: 'connect', from, to })
const rename = (id: string, name: string, setting = ''): DesignAction => ({ type: 'configure', id, name, setting })

test.each<[string, DesignAction[], DesignAction[], Partial<DesignGraph>]>([
  [
    'new resources at places of their own',
    [add('mine')],
    [add('theirs')],
    { nodes: [...shop.nodes, resource('theirs', 'queue', at), resource('mine', 'queue', { ...at, y: 320 })] },
  ],
  [
    'both connections, though both are the first that was drawn',
    [connect('api', 'web')],
    [add('jobs'), connect('api', 'jobs')],
    {
      edges: [
        ...shop.edges,
        connection('api>jobs', { id: 'connection-1', label: 'publishes to' }),
        connection('api>web', { id: 'connection-2' }),
      ],
    },
  ],
  [
    'a new name beside a move',
    [{ type: 'move', id: 'web', x: 5, y: 5 }],
    [rename('web', 'Shop', web?.setting)],
    { nodes: [{ ...web, name: 'Shop', x: 5, y: 5 }, api, db] as DesignNode[] },
  ],
  [
    'nothing that they removed',
    [rename('web', 'Shop')],
    [{ type: 'remove', id: 'db' }],
    { edges: [connection('web>api')] },
  ],
])('with the own work comes what somebody else has saved: %s', (_, mine, theirs, expected) => {
  const base = mine.reduce(designReducer, draftOf(shop))
  const { graph } = theirs.reduce(designReducer, draftOf(shop))
  expect(joinDesigns(base.saved, base.graph, graph)).toMatchObject(expected)
})

test('what somebody else saved never takes away an edit', () => {
  const server = draftOf(emptyDesignGraph(), { revision: 5 })
  expect(mergeDesignDraft(renamed, server, 5)).toBe(renamed)
  expect(mergeDesignDraft(draftOf(shop), server, 5)).toBe(server)
  expect(mergeDesignDraft(draftOf(shop), server, undefined)).toEqual(draftOf(shop))
  expect(mergeDesignDraft(renamed, draftOf(renamed.graph, { revision: 5 }), 5)).toEqual({
    ...renamed,
    saved: renamed.graph,
    revision: 5,
  })
})

test('a connection is confirmed as long as its resources are what was looked at', () => {
  const evidenceAfter = (
    ...[action]: Parameters<typeof designReducer> extends [unknown, infer Action] ? [Action] : []
  ) => reconcileEdgeEvidence(designReducer(draftOf(shop), action).graph, shop).edges[1]?.evidence
  expect(evidenceAfter({ type: 'configure', id: 'api', name: 'api', setting: 'other.ts' })).toBe('draft')
  expect(evidenceAfter({ type: 'configure', id: 'api', name: 'Renamed', setting: 'src/index.ts' })).toBe('configured')
  expect(evidenceAfter({ type: 'move', id: 'api', x: 9, y: 9 })).toBe('configured')
  const drawn = { ...shop, edges: [connection('api>db', { label: 'reads / writes' })] }
  expect(reconcileEdgeEvidence(drawn, shop)).toBe(drawn)
})

test('what a scan found joins what is there', () => {
  const drawn = { nodes: [resource('api', 'service', { setting: 'mine.ts' })], edges: [] }
  const merged = mergeDiscoveredGraph(drawn, shop)
  expect(merged.nodes.map(({ id, setting }) => [id, setting])).toEqual([
    ['api', 'mine.ts'],
    ['web', 'dist'],
    ['db', 'DB'],
  ])
  expect(merged.edges.map(({ id, evidence }) => [id, evidence])).toEqual([
    ['web-api', 'draft'],
    ['api-db', 'draft'],
  ])
  const taken = { ...shop, edges: [connection('api>db', { id: 'mine', label: 'reads / writes' })] }
  expect(mergeDiscoveredGraph(taken, shop).edges.map(({ id }) => id)).toEqual(['mine', 'web-api'])
})

test('a record that can’t be read is told from an empty one', () => {
  const unknown = { ...shop, nodes: [{ ...resource('a', 'kv'), type: 'mainframe' }] }
  expect(read({ graph: unknown })).toMatchObject({ graph: emptyDesignGraph(), unreadable: true, version: 3 })
  expect(read()).toMatchObject({ graph: shop, unreadable: false })
  const reference = {
    sourceNodeId: 'api',
    target: { product: 'd1', kind: 'database', id: '7' },
    provenance: provenance[0],
  }
  const report = { checkedAt: 1, unresolved: [{ reference, reason: 'Nobody knows it.' }], unavailable: [] }
  const withReport = (count: number) =>
    ({
      cloudflareRelationships: { ...report, unresolved: Array(count).fill(report.unresolved[0]) },
    }) as Partial<ProjectInfrastructure>
  expect(read(withReport(1)).cloudflareRelationships).toEqual(report)
  expect(read(withReport(601)).cloudflareRelationships).toBeUndefined()
})

test('a design that was found waits to be saved', () => {
  const found = read({
    graph: emptyDesignGraph(),
    version: 0,
    scan: { ...scan, status: 'ready', result: { ...result, warnings: [] } },
  })
  const start = designerStartState(found, undefined)
  expect(start.graph).toEqual(shop)
  expect(hasUnsavedChanges(start)).toBe(true)
  expect(designerStartState({ ...found, version: 1 }, undefined).graph).toEqual(emptyDesignGraph())
})

test('people read how the scan goes', () => {
  const statusOf = (record: Partial<ProjectInfrastructure>, error?: string, now = 0) => {
    const design = read(record)
    return repositoryScanStatus(design, error, scanStalled(design, now))
  }
  expect(statusOf({})).toMatchObject({ status: 'no-repository' })
  expect(statusOf({ scan }, undefined, 90_999)).toMatchObject({ status: 'scanning' })
  expect(statusOf({ scan }, undefined, 91_000)).toMatchObject({ message: expect.stringMatching('stopped responding') })
  expect(statusOf({ scan }, 'No way in.', 91_000)).toEqual({ status: 'error', message: 'No way in.' })
  expect(statusOf({ scan: { ...scan, status: 'error', error: 'Gone.' } })).toEqual({
    status: 'error',
    message: 'Gone.',
  })
  expect(
    statusOf({ scan: { ...scan, status: 'ready', result: { ...result, warnings: [...result.warnings] } } }),
  ).toEqual({
    status: 'complete',
    message: 'Found three. One is odd. One is old.',
    checkedAt: 5,
    count: 3,
  })
})
