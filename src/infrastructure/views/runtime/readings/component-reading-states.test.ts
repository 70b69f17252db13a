import { expect, test } from 'vitest'
import type { ViewDefinition } from '../../format/view-definition.ts'
import type { ReadingState } from '../reading.ts'
import { changedTableSources } from './changed-tables.ts'
import { componentReadingStates } from './component-reading-states.ts'

const view = (path: string, load?: 'on-demand'): ViewDefinition => ({
  schemaVersion: 1,
  id: 'birds',
  title: 'Birds',
  components: [
    { id: 'text', component: 'Text', text: { '@path': path } },
    {
      id: 'table',
      component: 'Table',
      columns: [{ label: 'Bird' }],
      rows: { '@path': '/sources/a/table/rows' },
    },
  ],
  sources: [{ id: 'a', nodeId: 'db', label: 'Birds', load, operation: 'inspect', input: {} }],
  actions: [],
})
const read = (more: object = {}): ReadingState => ({ loading: false, value: { checkedAt: 1, data: { n: 0 }, ...more } })

test.each<[string, ReadingState | undefined, object]>([
  ['/sources/a/data/n', undefined, { loading: true, hasData: false }],
  ['/sources/a/data/n', read(), { loading: false, hasData: true }],
  [
    '/sources/a/data/gone',
    read(),
    { hasData: false, retryable: false, error: expect.stringContaining('"/data/gone"') },
  ],
  [
    '/sources/a/presence/some',
    read({ presence: {}, presenceErrors: { some: 'No list.' } }),
    { hasData: false, error: expect.stringContaining('No list.') },
  ],
  ['/sources/a/input/page', { ...read(), input: { page: 1 } }, { hasData: true }],
  ['/sources/a/data/n', { ...read(), error: 'Kept. Gone.', reason: 'Gone.' }, { hasData: true, error: 'Gone.' }],
])('%s of %j', (path, state, expected) => {
  expect(componentReadingStates(view(path), state ? { a: state } : {}).text).toMatchObject({
    label: 'Birds',
    ...expected,
  })
})

test('asks for a choice before it reads on demand', () => {
  expect(componentReadingStates(view('/sources/a/data', 'on-demand'), {}).text).toMatchObject({
    loading: false,
    idle: 'Choose an item or run a query to load this view.',
  })
})

test('knows when cells would stand under other columns', () => {
  const table = (...columns: readonly string[]) => ({ a: read({ table: { headers: [], rows: [], columns } }) })
  expect(changedTableSources(view('/form/a'), table('Bird'))).toEqual([])
  expect(changedTableSources(view('/form/a'), table('Id', 'Bird'))).toEqual(['a'])
})
