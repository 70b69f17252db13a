import { expect, test, vi } from 'vitest'
import { createListeners } from '#src/lib/listeners.ts'
import type { ViewDefinition } from '../../format/view-definition.ts'
import type { Reading } from '../reading.ts'
import type { Readings } from '../readings/refresh-state.ts'
import { surfaceComponents } from '../screen/surface-components.ts'
import { reviewValues } from './review-values.ts'
import { createViewForm } from './view-form.ts'

const version = 'a1'.repeat(32)
const bound = (field: string) => ({ '@path': `/form/${field}` })

/** Looks up a file by its name, and edits its text. */
const view: ViewDefinition = {
  schemaVersion: 1,
  id: 'file',
  title: 'File',
  form: { name: '', password: '' },
  formSource: {
    sourceId: 'file',
    lookup: { field: 'name', path: '/key' },
    fields: {
      text: { path: '/text' },
      key: { path: '/key', readOnly: true },
      expectedEtag: { path: '/etag', readOnly: true },
    },
  },
  components: [
    { id: 'root', component: 'Stack', children: ['name', 'text', 'save'] },
    { id: 'name', component: 'Input', label: 'Name', value: bound('name') },
    { id: 'text', component: 'Input', label: 'Text', value: bound('text') },
    {
      id: 'save',
      component: 'Button',
      label: 'Save',
      action: {
        event: {
          name: 'save',
          context: {
            to: { key: bound('key'), text: bound('text') },
            expectedEtag: bound('expectedEtag'),
            password: bound('password'),
          },
        },
      },
    },
  ],
  sources: [
    {
      id: 'file',
      nodeId: 'files',
      load: 'on-demand',
      operation: 'capability',
      capability: { id: 'files.readText', version },
      input: {},
    },
  ],
  actions: [{ id: 'save', sourceId: 'file', capability: { id: 'files.saveText', version } }],
}

const file = (text: string, etag: string): Reading => ({ checkedAt: 1, data: { key: 'a.md', text, etag } })

function openForm(initial?: string) {
  const changes = createListeners()
  let readings: Readings = {}
  const save = vi.fn()
  const form = createViewForm(view, { get: () => readings, subscribe: changes.add }, { initial, save })
  form.mount()
  const read = (value: Reading) => {
    readings = { file: { value, loading: false } }
    changes.tell()
  }
  return { form, read, save }
}

test('keeps what is being edited when newer readings come', () => {
  const { form, read, save } = openForm()
  expect(form.get().ready).toBe(false)
  const first = file('One', '1')
  read(first)
  expect(form.get()).toMatchObject({
    ready: true,
    baseline: first,
    values: { text: 'One', expectedEtag: '1', name: 'a.md' },
  })
  expect(save).toHaveBeenLastCalledWith('a.md')
  const second = file('Two', '2')
  read(second)
  expect(form.get()).toMatchObject({ baseline: first, latest: second, values: { text: 'One' }, generation: 0 })
  form.reset()
  expect(form.get()).toMatchObject({ baseline: second, values: { text: 'Two' }, generation: 1 })
})

test('lets go of an item when another one is looked up', () => {
  const { form, read, save } = openForm('a.md')
  expect(form.get().values.name).toBe('a.md')
  read(file('One', '1'))
  expect(form.invalidateLookup('/form/text')).toBeUndefined()
  expect(form.get().ready).toBe(true)
  expect(form.invalidateLookup('/form/name')).toBe('file')
  expect(form.get().baseline).toBeUndefined()
  expect(form.get().ready).toBe(false)
  expect(save).toHaveBeenLastCalledWith(undefined)
})

test.each([
  [{}, 'The reading has no value for text. Ask in chat to update this form.'],
  [{ text: [] }, 'The reading cannot fill text. This form needs a text, number, checkbox or empty value.'],
])('says why %j can’t be edited', (data, error) => {
  const { form, read } = openForm()
  read({ checkedAt: 1, data })
  expect(form.get()).toMatchObject({ ready: false, error })
})

test('shows what will be sent beside what it was, without secrets and tokens', () => {
  const input = { to: { key: 'a.md', text: 'Two' }, expectedEtag: '1', password: 'hunter2' }
  expect(reviewValues(view, 'save', input, file('One', '1'))).toEqual([
    { label: 'Key', value: 'a.md', previous: 'a.md' },
    { label: 'Text', value: 'Two', previous: 'One' },
    { label: 'password', value: '[redacted]', previous: '[redacted]' },
  ])
})

test('offers an edit only once there is something to edit', () => {
  const shown = (isReady: boolean) => surfaceComponents(view, isReady).map(({ id }) => id)
  expect(shown(false)).toEqual(['root', 'name'])
  expect(shown(true)).toEqual(['root', 'name', 'text', 'save'])
})
