import { expect, test } from 'vitest'
import { partsCatalogId } from './catalog/parts-catalog.ts'
import { validateA2uiMessage } from './surface-messages.ts'
import { foldSurface } from './surface-state.ts'

const message = (kind: string, body: unknown) => ({ version: '1.0', [kind]: body })
const text = (id: string, words: string) => ({ id, component: 'Text', text: words })
const create = (surfaceId: string, more = {}) => message('createSurface', { surfaceId, ...more })
const write = (path: string | undefined, value: unknown) =>
  message('updateDataModel', { surfaceId: 's', ...(path !== undefined && { path }), value })
const update = (...components: readonly object[]) => message('updateComponents', { surfaceId: 's', components })

test.each([
  [create('s'), true],
  [create('', { catalogId: partsCatalogId, sendDataModel: true, metadata: { extensions: {} } }), true],
  [create('s', { catalogId: 'https://elsewhere.example/catalog.json' }), false],
  [create('s', { components: [] }), false],
  [create('s', { dataModel: [] }), false],
  [create('s', { more: 1 }), false],
  [{ ...create('s'), extra: 1 }, false],
  [{ ...create('s'), version: '1' }, false],
  [{ ...create('s'), version: 1 }, false],
  [message('createSurface', ['s']), false],
  [message('removeSurface', { surfaceId: 's' }), false],
  [update(text('a', 'x')), true],
  [update(text('a', 'x'), { id: 'b', component: 'constructor' }), false],
  [update({ ...text('a', 'x'), '@catalogId': 'other' }), false],
  [write('/a~1b', null), true],
  [write('/a~2', 1), false],
  [write('a', 1), false],
  [message('updateDataModel', { surfaceId: 's' }), false],
  [null, false],
  ['createSurface', false],
])('%j is admitted: %s', (value, isValid) => expect(validateA2uiMessage(value)).toBe(isValid ? value : null))

test('the first surface is made once, and then changed', () => {
  const state = foldSurface([
    update(text('root', 'too early')),
    create('s', { components: [text('root', 'old'), text('a', 'A')], dataModel: { a: 1 } }),
    create('other', { components: [text('root', 'other')] }),
    create('s', { components: [text('root', 'again')], dataModel: {} }),
    'nonsense',
    update({ id: 'root', component: 'Separator' }, text('b', 'B')),
    write('/b', 2),
    write('/a', null),
  ])
  expect(state).toMatchObject({ id: 's', generation: 1, data: { b: 2 } })
  expect([...(state?.components.values() ?? [])]).toEqual([
    { id: 'root', component: 'Separator' },
    text('a', 'A'),
    text('b', 'B'),
  ])
})

test('a deleted surface can be made again, and is another', () => {
  const removed = [create('a'), create('s', { dataModel: { a: 1 } }), message('deleteSurface', { surfaceId: 's' })]
  expect(foldSurface(removed, 's')).toBeNull()
  expect(foldSurface([...removed, write('/', 1), create('s')], 's')).toMatchObject({ generation: 4, data: {} })
})
