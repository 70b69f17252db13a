import { expect, test } from 'vitest'
import { testContract } from '../testing/test-contract.ts'
import { infrastructure } from './contract.ts'
import { DesignGraph } from './design-graph.ts'
import { examples } from './parts.ts'

const { resource, binding } = examples
const edge = { id: 'e', from: 'a', to: 'b', label: 'calls', evidence: 'configured' }
const saved = (nodes: readonly object[], edges: readonly object[] = []) => ({
  placeId: 'p',
  version: 0,
  graph: { nodes, edges },
})
const bound = (path: object) => saved([{ ...resource, runtime: { appId: 'a', cloudflare: { ...binding, path } } }])
const view = { id: 'costs', title: 'Costs', sources: [] }

testContract(infrastructure, {
  save: {
    takes: [saved(Array(200).fill(resource), Array(600).fill(edge)), bound({ account_id: 'a' })],
    refuses: [
      saved(Array(201).fill(resource)),
      saved([], Array(601).fill(edge)),
      saved([{ ...resource, id: 'a b' }]),
      saved([{ ...resource, x: 1_000_001 }]),
      saved([{ ...resource, owner: 'a-1' }]),
      bound(JSON.parse('{"__proto__":"a"}')),
      bound(Object.fromEntries(Array.from({ length: 21 }, (_, index) => [`key${index}`, 'a']))),
    ],
  },
  saveView: {
    takes: [{ placeId: 'p', revision: 0, view: { ...view, tint: 'sea' } }],
    refuses: [{ placeId: 'p', revision: 0, view: { ...view, id: '1st' } }],
  },
})

test.each([
  ['without its time', {}],
  ['with all that the designer knows', { operationVersion: 'v1', checkedAt: 1, kind: 'configured' }],
])('a design keeps an observed connection %s', (_, fields) => {
  const provenance = [{ operationId: 'd1.get', operationPath: '/d1', path: {}, pointer: '/result', ...fields }]
  const graph = { nodes: [], edges: [{ ...edge, provenance }] }
  expect(DesignGraph.parse(graph)).toEqual(graph)
})
