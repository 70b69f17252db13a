import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { checkRenderingContract } from './rendering-contract.ts'
import { canonicalCatalogJson, viewCatalog, viewCatalogSubsetJson } from './view-catalog.ts'
import type { ViewDefinition } from './view-definition.ts'

const view: ViewDefinition = {
  schemaVersion: 1,
  id: 'birds',
  title: 'Birds',
  components: [{ id: 'root', component: 'Stack', children: [] }],
  sources: [],
  actions: [],
}
const digest = (text: string) => createHash('sha256').update(text).digest('hex')
const other = 'ab'.repeat(32)
const contract = { protocol: '1.0', catalogId: viewCatalog.catalogId, catalog: digest(canonicalCatalogJson()) }
const OTHER_CATALOG = 'This view uses a different component catalog.'

test('digests are kept of this text: change a word of it only if people must review all their views', () => {
  expect(contract.catalog).toMatchInlineSnapshot(`"a92795cade66bc3adca208a6fdf27bfe5c7bf1192f9261dfb1cc62a036d60d62"`)
})

test.each<[string, object, string | undefined]>([
  ['the whole catalog', contract, undefined],
  ['another catalog', { ...contract, catalog: other }, OTHER_CATALOG],
  [
    'the parts that it uses',
    { ...contract, catalog: other, rendering: digest(viewCatalogSubsetJson(view)) },
    undefined,
  ],
  ['parts that have changed', { ...contract, rendering: other }, OTHER_CATALOG],
  ['another protocol', { ...contract, protocol: '1.1' }, 'This view uses a different interface protocol.'],
  ['no digest', { ...contract, catalog: 'old' }, 'This saved view has an invalid rendering contract.'],
])('a view saved by %s', async (_, saved, reason) => {
  const found = await checkRenderingContract(saved, view)
  expect(found?.slice(0, reason?.length)).toBe(reason)
})

test('a view that no longer passes the checks needs another look', async () => {
  const broken = { ...view, components: [...view.components, { id: 'lost', component: 'Separator' as const }] }
  const saved = { ...contract, rendering: digest(viewCatalogSubsetJson(broken)) }
  expect(await checkRenderingContract(saved, broken)).toContain(OTHER_CATALOG)
})
