import { expect, test } from 'vitest'
import { connection, resource, shop } from '../testing/designs.ts'
import { addConnectedResource, insertTemplate, suggestNextTypes } from './add-to-design.ts'
import { appTemplates } from './app-templates.ts'
import { checkedDesignGraphSchema, emptyDesignGraph } from './design-graph.ts'
import { designIssues } from './design-issues.ts'
import type { ResourceNodeType } from './resource-types.ts'

test('every template makes a design that can be saved', () => {
  expect(appTemplates).toHaveLength(20)
  for (const { id, edges } of appTemplates) {
    const graph = insertTemplate(emptyDesignGraph(), id)
    expect(checkedDesignGraphSchema.safeParse(graph).error).toBeUndefined()
    expect(designIssues(graph)).toEqual([])
    expect(edges.length).toBeGreaterThan(0)
  }
  expect(appTemplates.find(({ id }) => id === 'video-rooms')?.unavailableReason).toBe(
    "For design exploration only. Video rooms, Connection relay isn't available in this app yet.",
  )
  expect(appTemplates.filter(({ unavailableReason }) => unavailableReason)).toHaveLength(6)
})

test('a template finds its place and its ids', () => {
  const once = insertTemplate(emptyDesignGraph(), 'web-app')
  const twice = insertTemplate(once, 'web-app')
  expect(twice.nodes.map(({ id, x, y }) => [id, x, y])).toEqual([
    ['web-app-web', 40, 40],
    ['web-app-api', 340, 40],
    ['web-app-db', 640, 40],
    ['web-app-web-2', 40, 280],
    ['web-app-api-2', 340, 280],
    ['web-app-db-2', 640, 280],
  ])
  expect(twice.edges.map(({ id }) => id)).toEqual([
    'web-app-web-api',
    'web-app-api-db',
    'web-app-web-api-2',
    'web-app-api-db-2',
  ])
  const named = { ...shop, edges: [connection('web>api', { id: 'web-app-web' })] }
  expect(insertTemplate(named, 'web-app').nodes[3]?.id).toBe('web-app-web-2')
  for (const prefix of ['-x', 'x'.repeat(65)]) {
    expect(() => insertTemplate(shop, 'web-app', prefix)).toThrow('Use a short letter or number prefix')
  }
  expect(() => insertTemplate(shop, 'moon-base')).toThrow('Choose an available infrastructure template.')
})

test.each<[ResourceNodeType, readonly string[]]>([
  ['website', ['service', 'auth']],
  ['service', ['database', 'queue', 'files']],
  ['database', []],
  ['resource', ['website', 'service', 'container']],
])('after a %s follow %j', (type, next) => {
  expect(suggestNextTypes({ nodes: [resource('a', type)], edges: [] }, 'a').map(info => info.type)).toEqual(next)
})

test('what is connected already isn’t suggested', () => {
  expect(suggestNextTypes(shop, 'api').map(({ type }) => type)).toEqual(['queue', 'files', 'model'])
})

test('a resource comes with its connection, or not at all', () => {
  const files = resource('files', 'files')
  expect(addConnectedResource(shop, 'api', files, 'new')).toEqual({
    nodes: [...shop.nodes, files],
    edges: [...shop.edges, connection('api>files', { id: 'new', label: 'stores files' })],
  })
  expect(addConnectedResource(shop, 'web', files, 'new')).toBeUndefined()
  expect(addConnectedResource(shop, 'api', files, 'web')).toBeUndefined()
  expect(addConnectedResource(shop, 'api', { ...files, x: 1_000_001 }, 'new')).toBeUndefined()
})
