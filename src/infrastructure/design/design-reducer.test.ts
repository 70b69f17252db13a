import { expect, test } from 'vitest'
import { connection, draftOf, resource, shop } from '../testing/designs.ts'
import { parseDesignDraft, storedDesignDraft } from './design-draft.ts'
import { type DesignAction, designReducer } from './design-reducer.ts'

const draft = draftOf(shop)
const after = (...actions: readonly DesignAction[]) => actions.reduce(designReducer, draft)
const many = (count: number) => Array.from({ length: count }, (_, index) => resource(`r${index}`, 'service'))

test.each<[string, DesignAction]>([
  ['a taken id', { type: 'add', resource: resource('web', 'queue') }],
  ['types that have nothing to say to each other', { type: 'connect', from: 'web', to: 'db' }],
  ['a second connection', { type: 'connect', from: 'web', to: 'api' }],
  ['a connection to itself', { type: 'connect', from: 'api', to: 'api' }],
  ['ends that another connection has', { type: 'reconnect', id: 'api-db', from: 'web', to: 'api' }],
  ['an unknown detail', { type: 'configure-field', id: 'web', key: 'job', value: 'x' }],
  ['a long detail', { type: 'configure-field', id: 'web', key: 'pages', value: 'x'.repeat(4001) }],
  // A stored draft with one of these would be lost whole.
  ['a long name', { type: 'configure', id: 'web', name: 'x'.repeat(121), setting: '' }],
  ['a long setting', { type: 'configure', id: 'web', name: 'web', setting: 'x'.repeat(1001) }],
  ['no change', { type: 'configure', id: 'web', name: 'web', setting: 'dist' }],
  ['no move', { type: 'move', id: 'api', x: 320, y: 0 }],
  ['a place that is none', { type: 'move', id: 'api', x: Number.NaN, y: 0 }],
  ['too many resources', { type: 'replace', graph: { nodes: many(201), edges: [] } }],
  ['nothing to undo', { type: 'undo' }],
])('refuses %s', (_, action) => expect(designReducer(draft, action)).toBe(draft))

test('edits can be undone', () => {
  const edited = after(
    { type: 'configure', id: 'web', name: 'Shop', setting: 'dist' },
    { type: 'configure-field', id: 'web', key: 'pages', value: '' },
    { type: 'move', id: 'db', x: 2_000_000, y: 1 },
  )
  expect(edited.graph.nodes).toMatchObject([{ name: 'Shop', config: { pages: '' } }, {}, { x: 1_000_000, y: 1 }])
  expect(after({ type: 'remove', id: 'api' }).graph).toEqual({ nodes: [shop.nodes[0], shop.nodes[2]], edges: [] })
  const undone = [1, 2, 3].reduce(state => designReducer(state, { type: 'undo' }), edited)
  expect(undone).toEqual(draft)
  expect(designReducer(edited, { type: 'discard' })).toEqual(draft)
})

test('a removed connection keeps its number until the next save', () => {
  const numbered = (...ids: readonly number[]) => ({
    nodes: many(5),
    edges: ids.map(id => connection(`r${id}>r0`, { id: `connection-${id}` })),
  })
  const added = designReducer(draftOf(numbered(3), { saved: numbered(1) }), { type: 'connect', from: 'r1', to: 'r2' })
  expect(added.graph.edges.at(-1)).toEqual({
    id: 'connection-2',
    from: 'r1',
    to: 'r2',
    label: 'calls',
    evidence: 'draft',
  })
})

test('a moved connection is only planned', () => {
  const { graph } = after({ type: 'reconnect', id: 'api-db', from: 'api', to: 'web' })
  expect(graph.edges[1]).toEqual({ id: 'api-db', from: 'api', to: 'web', label: 'calls', evidence: 'draft' })
})

test('a draft survives being stored', () => {
  const long = {
    ...draft,
    history: Array.from({ length: 25 }, (_, x) => ({ nodes: [resource('a', 'kv', { x })], edges: [] })),
  }
  const stored = parseDesignDraft(storedDesignDraft(long))
  expect(stored?.history.map(({ nodes }) => nodes[0]?.x)).toEqual(Array.from({ length: 20 }, (_, index) => index + 5))
  // A bot saved details that the designer doesn't have.
  const odd = { nodes: [resource('a', 'kv', { config: { colour: 'blue' } })], edges: [] }
  expect(parseDesignDraft(storedDesignDraft(draftOf(shop, { saved: odd })))).toEqual(draftOf(shop, { saved: odd }))
  expect(parseDesignDraft('{"graph":')).toBeUndefined()
})
