import { describe, expect, test } from 'vitest'
import { checkedViewSchema, viewDefinitionSchema } from './view-definition.ts'

type Part = { readonly id: string; readonly [property: string]: unknown }

const version = 'a1'.repeat(32)

const sightings = {
  id: 'sightings',
  nodeId: 'db',
  operation: 'inspect',
  input: { table: 'sightings' },
  projections: [{ id: 'records', path: '/rows', fields: { bird: { column: 'bird' }, seen: { column: 'seen' } } }],
}
const table = {
  id: 'table',
  component: 'Table',
  columns: [{ label: 'Bird', key: 'bird' }],
  rows: { '@path': '/sources/sightings/projections/records' },
}
const root = (...children: readonly string[]) => ({ id: 'root', component: 'Stack', children })
const view = {
  schemaVersion: 1,
  id: 'birds',
  title: 'Birds',
  components: [root('table'), table],
  sources: [sightings],
  actions: [{ id: 'search', sourceId: 'sightings' }],
}

const messagesOf = (value: unknown, schema = viewDefinitionSchema) =>
  schema.safeParse(value).error?.issues.map(({ message }) => message) ?? []

const withParts = (changes: object, ...components: readonly Part[]) => ({
  ...view,
  ...changes,
  components: [root('table', ...components.map(({ id }) => id)), table, ...components],
})

const button = (context?: object, name = 'search') => ({
  id: 'press',
  component: 'Button',
  label: 'Search',
  action: { event: { name, ...(context && { context }) } },
})

const form = { form: { words: '' } }
const words = { id: 'words', component: 'Input', label: 'Words', value: { '@path': '/form/words' } }

test.each([
  ['a view', view],
  ['spaces around a title', { ...view, title: '  Birds ' }],
  ['a query of form values', withParts(form, words, button({ words: { '@path': '/form/words' }, offset: 0 }))],
  [
    'a row’s own field',
    {
      ...view,
      components: [root('table'), { ...table, rowAction: { label: 'Open', ...rowEvent({ '@path': 'bird' }) } }],
    },
  ],
  ['two parents of one part', withParts({}, { ...root('table'), id: 'again' })],
  ['no more than 48 KB', padded(48_000)],
])('takes %s', (_, value) => expect(messagesOf(value, checkedViewSchema)).toEqual([]))

function rowEvent(bird: object) {
  return { action: { event: { name: 'search', context: { bird } } } }
}

/** The view in JSON of so many bytes, of which some characters take two. */
function padded(bytes: number) {
  const withText = (text: string) => ({ ...view, form: { note: text } })
  const missing = bytes - JSON.stringify(withText('é')).length - 1
  return withText(`é${'x'.repeat(missing)}`)
}

test.each<[string, unknown, readonly string[]]>([
  ['nothing', undefined, [expect.stringContaining('A view definition is required.')]],
  [
    'too much, whatever else is wrong',
    { ...padded(48_001), schemaVersion: 2 },
    ['Keep the view definition under 48 KB. Bind live readings instead of copying them into the definition.'],
  ],
  [
    'unsafe keys',
    JSON.parse('{"form":{"__proto__":1}}'),
    ['Remove unsafe object keys: __proto__, prototype and constructor.'],
  ],
  [
    'an unknown part',
    { ...view, components: [{ id: 'root', component: 'Marquee' }] },
    ['Choose a component from the Marrowind catalog.'],
  ],
  [
    'a part that breaks its entry',
    { ...view, components: [{ ...root(), gap: 'huge' }] },
    [expect.stringMatching(/^Check the Stack component against the Marrowind catalog: .*\/gap: /)],
  ],
  [
    'no root',
    { ...view, components: [table, { ...table, id: 'other' }] },
    [
      'The view needs a root component.',
      'Unknown component root.',
      'Components not connected to root: table, other. Add their IDs to a reachable layout component’s children, or remove unused components.',
    ],
  ],
  [
    'a part inside itself',
    withParts({}, { ...root('loop'), id: 'loop' }),
    ['Component references must not cycle or exceed 12 levels.'],
  ],
  [
    'a relative binding outside of a row',
    withParts({}, button({ bird: { '@path': 'bird' } })),
    ['Use a valid source or form binding, or a relative field inside a table row action.'],
  ],
  [
    'a binding that leads to a prototype',
    withParts({}, { id: 'text', component: 'Text', text: { '@path': '/sources/sightings/data/constructor' } }),
    ['Use a valid source or form binding, or a relative field inside a table row action.'],
  ],
  [
    'an unknown source',
    withParts({}, { id: 'text', component: 'Text', text: { '@path': '/sources/gone/data' } }),
    ['A data binding names an unknown source.'],
  ],
  [
    'an unknown action',
    withParts({}, button(undefined, 'drop')),
    ['UI actions must refer to a registered view action.'],
  ],
  [
    'a field that writes into a reading',
    withParts({}, { ...words, value: { '@path': '/sources/sightings/data' } }),
    ['Inputs must bind to form values, not live readings.'],
  ],
  [
    'a secret that would be saved',
    withParts({ form: { words: 'hunter2' } }, { ...words, secret: true }),
    ['Private text fields need blank defaults. Query/result contents cannot be saved in a view.'],
  ],
  ['a source that is gone', { ...view, actions: [{ id: 'search', sourceId: 'gone' }] }, ['Unknown source gone.']],
  [
    'a reading action that names none',
    { ...view, sources: [{ ...sightings, operation: 'execute' }] },
    ['Use an action for execute or a versioned capability for capability sources.'],
  ],
])('refuses %s', (_, value, messages) => expect(messagesOf(value)).toEqual(messages))

test('refuses more than 12 levels below the root', () => {
  const chain = (length: number) => ({
    ...view,
    components: Array.from({ length: length + 1 }, (_, level) => ({
      ...root(...(level < length ? [`level${level + 1}`] : [])),
      id: level === 0 ? 'root' : `level${level}`,
    })),
  })
  expect(messagesOf(chain(12))).toEqual([])
  expect(messagesOf(chain(13))).toContain('Component references must not cycle or exceed 12 levels.')
})

test('lets no edit send what a refreshed source says', () => {
  const save = { id: 'save', sourceId: 'sightings', capability: { id: 'birds.rename', version } }
  const formSource = { sourceId: 'sightings', fields: { bird: { path: '/bird' } } }
  const changed = { formSource, actions: [save] }
  const sending = (path: string) => messagesOf(withParts(changed, button({ bird: { '@path': path } }, 'save')))
  expect(sending('/form/bird')).toEqual([])
  expect(sending('/sources/sightings/data/bird')).toEqual([
    'Editing actions must use the form baseline, not a refreshed source.',
  ])
})

describe('private keys', () => {
  const lookup = {
    form: { key: '', turnSecret: '' },
    sources: [{ id: 'turn', nodeId: 'turn', load: 'on-demand', operation: 'capability', input: {} }].map(source => ({
      ...source,
      capability: { id: 'cloudflare.turn.lookup', version },
    })),
    formSource: {
      sourceId: 'turn',
      lookup: { field: 'key', path: '/keyId' },
      fields: {
        keyId: { path: '/keyId', readOnly: true },
        expectedFingerprint: { path: '/fingerprint', readOnly: true },
      },
    },
    actions: [{ id: 'assign', sourceId: 'turn', client: 'turn-assign' }],
  }
  const secret = { ...words, id: 'secret', value: { '@path': '/form/turnSecret' }, secret: true, sensitive: true }
  const assigning = (...components: readonly Part[]) => ({
    ...view,
    ...lookup,
    components: [root(...components.map(({ id }) => id)), ...components],
  })
  const NEEDS_SECRET =
    'TURN assignment needs one blank secret, sensitive Input at /form/turnSecret, outside live form mappings.'
  const SHOWN = 'Private TURN input cannot be displayed or bound outside its secret control.'

  test.each<[string, readonly Part[], readonly string[]]>([
    ['are assigned by a secret field', [secret, button(undefined, 'assign')], []],
    ['need a field that agents can’t read', [{ ...secret, sensitive: false }], [NEEDS_SECRET, SHOWN]],
    ['are never shown', [secret, { id: 'text', component: 'Text', text: secret.value }], [SHOWN]],
    [
      'are never sent',
      [secret, button({ secret: secret.value }, 'assign')],
      ['TURN secrets cannot appear in action event context.', SHOWN],
    ],
  ])('%s', (_, components, messages) => expect(messagesOf(assigning(...components))).toEqual(messages))
})

test.each<[string, object, string]>([
  [
    'a field without a value',
    { ...words, value: { '@path': '/form/missing' } },
    'Form field missing needs an initial value',
  ],
  [
    'a column without its record’s field',
    { ...table, id: 'other', columns: [{ label: 'Bird' }] },
    'A table of projected records',
  ],
  ['a chart of cells', { ...chart('/sources/sightings/table/rows'), id: 'chart' }, 'This chart needs named records'],
  [
    'a chart of unknown fields',
    { ...chart('/sources/sightings/projections/records'), id: 'chart' },
    'This chart names a missing projection or field.',
  ],
])('says of %s that it reads nothing', (_, component, message) => {
  const broken = withParts({}, component as Part)
  expect(messagesOf(broken)).toEqual([])
  expect(messagesOf(broken, checkedViewSchema)).toEqual([expect.stringContaining(message)])
})

function chart(path: string) {
  return {
    component: 'Chart',
    label: 'Birds',
    data: { '@path': path },
    x: 'day',
    series: [{ key: 'bird', label: 'Bird' }],
  }
}

test('bounds what operations are given', () => {
  const withInput = (input: object) => messagesOf({ ...view, sources: [{ ...sightings, input }] })
  const lists = (count: number) => ({ a: Array(100).fill(0), b: Array(100).fill(0), c: Array(count).fill(0) })
  const nested = (levels: number): unknown => (levels === 0 ? 0 : { in: nested(levels - 1) })
  expect(withInput(lists(52))).toEqual([])
  expect(withInput(lists(53))).toEqual(['Keep operation inputs within 8 levels and 256 values.'])
  expect(withInput({ a: nested(7) })).toEqual([])
  expect(withInput({ a: nested(8) })).toEqual(['Keep operation inputs within 8 levels and 256 values.'])
  expect(withInput({ a: Array(101).fill(0) })).toEqual(['Keep operation input arrays within 100 entries.'])
})
