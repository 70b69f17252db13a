import { expect, test } from 'vitest'
import type { DesignEdge, DesignGraph, DesignNode } from '../../design/design-graph.ts'
import { graphViewAction, viewGraphSelection } from './graph-selection.ts'
import type { ViewDefinition } from './view-definition.ts'

const node = (id: string, appId?: string): DesignNode => ({
  id,
  type: 'database',
  name: id,
  setting: '',
  source: '',
  x: 0,
  y: 0,
  ...(appId && { runtime: { appId } }),
})
const provenance = [{ operationId: 'read', operationPath: '/', path: {}, pointer: '' }]
const edge = (from: string, to: string, proof: Partial<DesignEdge> = { provenance }): DesignEdge => ({
  id: `${from}-${to}`,
  from,
  to,
  label: 'uses',
  evidence: 'configured',
  ...proof,
})
const graph: DesignGraph = {
  nodes: [node('a', 'tidepool'), node('b'), node('c')],
  edges: [edge('a', 'b'), edge('b', 'c'), edge('c', 'a', {})],
}
const around = (direction: 'incoming' | 'outgoing' | 'both', hops: number) => ({
  neighborhood: { nodeId: 'a', direction, hops },
  filter: { evidence: ['configured' as const] },
})

test.each<[object, string, string]>([
  [{}, 'a b c', 'a-b b-c c-a'],
  [around('outgoing', 2), 'a b c', 'a-b b-c'],
  [around('incoming', 2), 'a', ''],
  [around('both', 0), 'a', ''],
  [{ ...around('outgoing', 2), nodeIds: ['b', 'c'] }, '', ''],
  [{ filter: { appIds: ['tidepool'] } }, 'a', ''],
  [{ filter: { search: 'B' } }, 'a b c', 'a-b b-c c-a'],
])('%j shows "%s"', (selector, nodes, edges) => {
  const selection = viewGraphSelection(graph, selector)
  expect(selection.graph.nodes.map(({ id }) => id).join(' ')).toBe(nodes)
  expect(selection.graph.edges.map(({ id }) => id).join(' ')).toBe(edges)
})

test('groups resources, and refuses those that are gone', () => {
  const { groups } = viewGraphSelection(graph, { groupBy: 'app' })
  expect(groups.map(({ label, nodes }) => `${label} ${nodes.length}`)).toEqual(['tidepool 1', 'Unassigned 2'])
  expect(() => viewGraphSelection(graph, { highlightNodeIds: ['gone'] })).toThrow('no longer in this project')
})

test('leads only to resources that a view’s graph shows', () => {
  const onSelect = { event: { name: 'graph_select' } }
  const map = { id: 'map', component: 'Graph' as const, label: 'Map', nodeIds: ['a'], onSelect }
  const view: ViewDefinition = {
    schemaVersion: 1,
    id: 'birds',
    title: 'Birds',
    sources: [],
    actions: [],
    components: [map],
  }
  const press = (name: string, nodeId: string) =>
    graphViewAction(view, graph, {
      version: '1.0',
      action: { name, surfaceId: 'birds', sourceComponentId: 'map', timestamp: '', context: { nodeId } },
    })
  expect(press('search', 'a')).toBeUndefined()
  expect(press('graph_select', 'a')).toEqual({ nodeId: 'a', kind: 'select' })
  expect(() => press('graph_select', 'b')).toThrow('Choose a resource from this view’s current authorized graph.')
  expect(() => press('graph_open', 'a')).toThrow('Choose a resource from this view’s current authorized graph.')
})
