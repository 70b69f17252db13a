import { expect, test } from 'vitest'
import { connection, resource, shop } from '../testing/designs.ts'
import { connectionLabel } from './connection-label.ts'
import { checkedDesignGraphSchema, designGraphSchema, draftGraphSchema, readDesignGraph } from './design-graph.ts'
import { designIssues } from './design-issues.ts'
import { checkResourceConfig } from './resource-config.ts'
import { settingDisplay, settingIssue } from './resource-setting.ts'
import { nodeLabel, resourceTypes } from './resource-types.ts'

const issuesOf = (value: unknown) => designGraphSchema.safeParse(value).error?.issues.map(({ message }) => message)
const withEdges = (...edges: readonly unknown[]) => ({ ...shop, edges })
const binding = { environmentId: 'env-1', principal: 'mara', product: 'd1', path: {} }
const bound = (appId: string, path = {}) => ({
  nodes: [resource('db', 'resource', { runtime: { appId, cloudflare: { ...binding, path } } })],
  edges: [],
})

test('a graph holds what joins', () => {
  expect(issuesOf(shop)).toBeUndefined()
  expect(issuesOf(withEdges(connection('api>web'), connection('web>api', { id: 'web' })))).toBeUndefined()
  expect(issuesOf(withEdges(connection('web>api'), connection('web>api', { id: 'again' })))).toEqual([
    'Two resources can have only one connection in the same direction.',
  ])
  expect(issuesOf(withEdges(connection('web>web')))).toEqual(['Connection web-web does not join compatible resources.'])
  expect(issuesOf({ ...shop, nodes: [...shop.nodes, resource('db', 'kv')] })).toEqual([
    'Resource and connection IDs must be unique.',
  ])
})

test('a binding belongs to its environment', () => {
  expect(issuesOf(bound('cloudflare:env-1'))).toBeUndefined()
  expect(issuesOf(bound('cloudflare:env-2'))).toEqual(['A Cloudflare binding needs its environment connection.'])
  expect(issuesOf(bound('cloudflare:env-1', { constructor: 'x' }))).toContain('Unsafe object key.')
})

test('an unnamed resource is a draft, and unreadable is not empty', () => {
  const unnamed = { nodes: [resource('web', 'website', { name: ' ' })], edges: [] }
  expect(draftGraphSchema.safeParse(unnamed).success).toBe(true)
  expect(readDesignGraph(unnamed)).toBeUndefined()
  expect(readDesignGraph({ nodes: [{ ...resource('web', 'website'), type: 'mainframe' }], edges: [] })).toBeUndefined()
  expect(readDesignGraph(undefined)).toEqual({ nodes: [], edges: [] })
  const odd = { nodes: [resource('web', 'website', { config: { job: 'x' } })], edges: [] }
  expect(readDesignGraph(odd)).toEqual(odd)
  expect(checkedDesignGraphSchema.safeParse(odd).error?.issues).toMatchObject([
    { path: ['nodes', 0, 'config', 'job'], message: 'This setting is not available for this resource.' },
  ])
})

test.each([
  ['website', 'database', undefined],
  ['service', 'website', 'calls'],
  ['service', 'schedule', undefined],
  ['state', 'vector', 'reads / writes'],
  ['domain', 'resource', 'connects to'],
  ['files', 'service', undefined],
] as const)('%s to %s', (from, to, label) => expect(connectionLabel(from, to)).toBe(label))

test('details fit their fields', () => {
  const upload = (value: string) => checkResourceConfig('files', { maxUploadMb: value })[0]?.message
  for (const fit of ['1', '1000', '  ']) expect(upload(fit)).toBeUndefined()
  for (const wrong of ['0', '1001', '1e3', '2.5', ' 5']) {
    expect(upload(wrong)).toBe('Maximum upload (MB) must be a whole number from 1 to 1000.')
  }
  expect(checkResourceConfig('website', { pages: 'x'.repeat(4001), access: 'Nobody' })).toEqual([
    { key: 'pages', message: 'Pages must be 4,000 characters or fewer.' },
    { key: 'access', message: 'Choose an available who can use it option.' },
  ])
})

test('settings are checked', () => {
  for (const { type, defaultValue } of resourceTypes) expect(settingIssue(type, defaultValue)).toBeUndefined()
  expect(settingIssue('sandbox', '29')).toBe('Stop when idle (seconds) must be a whole number from 30 to 86400.')
  for (const host of ['shop', `${'a'.repeat(64)}.example`, '-a.example', 'https://a.example']) {
    expect(settingIssue('domain', host)).toMatch('Enter a web address such as')
  }
  for (const sender of ['a@b@c.example', 'a b@c.example', '@c.example']) {
    expect(settingIssue('email', sender)).toMatch('Enter a sender email such as')
  }
  const plain = 'Enter an http:// or https:// service address without a username or password.'
  expect(settingIssue('external', 'ftp://a.example')).toBe(plain)
  expect(settingIssue('external', 'https://mara@a.example')).toBe(plain)
  expect(settingDisplay('schedule', '0 0 * * *')).toBe('Daily at midnight UTC')
  expect(settingDisplay('schedule', '1 1 * * *')).toBe('Custom schedule')
})

test('what a resource lacks is named', () => {
  const nodes = [resource('q', 'queue', { name: ' ', setting: '' }), resource('w', 'website')]
  expect(designIssues({ nodes })).toEqual([
    { id: 'q', field: 'name', message: 'Queue needs a resource name.' },
    { id: 'q', field: 'setting', message: 'Queue: Enter retry attempts.' },
  ])
})

test('a discovered resource is named after its area', () => {
  expect(nodeLabel(resource('a', 'resource', { kind: 'd1' }))).toBe('D1')
  expect(nodeLabel(resource('a', 'resource', { kind: 'tide gauge' }))).toBe('tide gauge')
  expect(nodeLabel(resource('a', 'resource'))).toBe('Resource')
})
