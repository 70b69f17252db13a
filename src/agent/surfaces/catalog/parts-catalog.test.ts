import { createHash } from 'node:crypto'
import { Validator } from '@cfworker/json-schema'
import { expect, test } from 'vitest'
import { commonTypesId } from './part-schema.ts'
import { type PartName, partsCatalog } from './parts-catalog.ts'

test('saved views keep a digest of this text: change a word only if people must review them all', () => {
  const digest = createHash('sha256').update(JSON.stringify(partsCatalog)).digest('hex')
  expect(digest).toBe('3ac4472a41e4ec5be77326c0eb831a0fdd0b359d2fb6e55683ee032f9ac8aa30')
})

const binding = { type: 'object', required: ['@path'] }
const commonTypes = {
  $id: commonTypesId,
  $defs: {
    DataBinding: binding,
    DynamicString: { anyOf: [{ type: 'string' }, binding] },
    DynamicNumber: { anyOf: [{ type: 'number' }, binding] },
    DynamicBoolean: { anyOf: [{ type: 'boolean' }, binding] },
    ChildList: { type: 'array', items: { type: 'string' } },
    Action: { type: 'object', required: ['event'] },
  },
}

const columns = (format: string) => ({ columns: [{ label: 'Made', format }], rows: [['now']] })
const chart = { label: 'Deploys', data: [{ day: 'Mon', done: 1 }], x: 'day' }

test.each<[PartName, object, boolean]>([
  ['Separator', {}, true],
  ['Separator', { label: 'x' }, false],
  ['Stack', { children: ['a'], gap: 'tight', visible: { '@path': '/a' } }, true],
  ['Stack', { gap: 'tight' }, false],
  ['Graph', { label: 'Resources' }, true],
  ['Graph', { label: { '@path': '/a' } }, false],
  ['Graph', { label: 'Resources', nodeIds: ['a', 'a'] }, false],
  ['NumberInput', { label: 'Days', value: null }, true],
  ['NumberInput', { label: 'Days', value: 'seven' }, false],
  ['NumberInput', { label: 'Days', step: 0 }, false],
  ['Chart', { ...chart, series: [{ key: 'done', label: 'Done' }] }, true],
  ['Chart', { ...chart, series: [] }, false],
  ['Table', columns('datetime'), true],
  ['Table', columns('date'), false],
  ['Table', { columns: { '@path': '/columns' }, rows: [{ name: 'Nightly', size: 1, kept: null }] }, true],
])('%s %j: %s', (component, properties, isValid) => {
  const validator = new Validator({ ...partsCatalog[component] }, '2020-12', false)
  validator.addSchema(commonTypes)
  expect(validator.validate({ component, ...properties }).valid).toBe(isValid)
})
