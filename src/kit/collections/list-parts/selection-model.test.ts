import { expect, test } from 'vitest'
import { createRememberedLabels } from '#kit/behaviours/remembered-labels.ts'
import { keyOfValue } from '#kit/core/state/key-of-value.ts'
import { createStore } from '#kit/core/state/store.ts'
import type { ListValueOptions } from './list-value.ts'
import { createSelectionModel } from './selection-model.ts'
import { formatValueLabels } from './value-labels.ts'

function setup(value: unknown, options: ListValueOptions = {}) {
  const store = createStore({ value, initial: null, multiple: Array.isArray(value), labels: 0 })
  const labels = createRememberedLabels()
  const destroys: (() => void)[] = []
  const selection = createSelectionModel({
    store,
    options: () => options,
    listbox: {
      labelOf: key => labels.get(key)?.label,
      valueOf: key => labels.get(key)?.value,
      element: () => undefined,
      remember: labels.remember,
      labelsVersion: labels.version,
    },
    toKey: each => keyOfValue(each, options.itemToValue),
    onDestroy: callback => destroys.push(callback),
  })
  const restore = (text: string) => selection.restore(text, restored => store.set({ value: restored }))
  /** An item comes into the list. */
  const add = (id: string) => {
    labels.remember(id, id.toUpperCase(), { id })
    store.set({ labels: labels.version() })
  }
  return { store, selection, restore, add }
}

test('a saved value is completed as its items come', () => {
  const { store, selection, restore, add } = setup([])
  const values = () => store.get().value
  add('a')
  restore('["a","b","c"]')
  expect([values(), selection.keys()]).toEqual([
    [{ id: 'a' }, 'b', 'c'],
    ['a', 'b', 'c'],
  ])
  add('c')
  expect(values()).toEqual([{ id: 'a' }, 'b', { id: 'c' }])
  add('b')
  expect(values()).toEqual([{ id: 'a' }, { id: 'b' }, { id: 'c' }])

  restore('["x"]')
  store.set({ value: [{ id: 'a' }] })
  add('x')
  expect(values()).toEqual([{ id: 'a' }])
})

test.each([
  { saved: '["x","y"]', value: 'x' },
  { saved: '{"x":1}', value: null },
  { saved: 'x', value: null },
])('a single value out of $saved is $value', ({ saved, value }) => {
  const { store, restore } = setup('before')
  restore(saved)
  expect(store.get().value).toBe(value)
})

test('an item that equals a selected value is selected, and taken out when toggled', () => {
  const { selection } = setup([{ id: 'a', slug: 'one' }], {
    isItemEqualToValue: (item, value) => (item as { slug: string }).slug === (value as { slug: string }).slug,
  })
  const other = { id: 'b', slug: 'one' }
  expect(selection.isSelected('b', other)).toBe(true)
  expect(selection.toggled('b', other)).toEqual([])
  expect(selection.toggled('c', { id: 'c', slug: 'two' })).toHaveLength(2)
})

test('labels of values whose items are not rendered are asked for once they are needed', () => {
  const { selection } = setup(['a', 'b', { id: 'c' }])
  expect(selection.labels()).toEqual(['a', 'b', 'c'])
  expect(selection.needsItems()).toBe(true)
  const asked: string[] = []
  selection.learn(keys => {
    asked.push(...keys)
    return asked.map(value => ({ value, label: value.toUpperCase() }))
  })
  expect(asked).toEqual(['a', 'b', 'c'])
  expect(selection.labels()).toEqual(['A', 'B', 'C'])
  expect(selection.labels()).toBe(selection.labels())
  expect(selection.needsItems()).toBe(false)
})

const more = (count: number) => `noch ${count}`
test.each([
  { options: {}, text: 'A, B, C' },
  { options: { maxLabels: 3 }, text: 'A, B, and C' },
  { options: { maxLabels: 2 }, text: 'A, B, and 1 more' },
  { options: { maxLabels: 0 }, text: '3 more' },
  { options: { maxLabels: 2, getMoreLabel: more }, text: 'A, B und noch 1' },
])('$options show three labels as "$text"', ({ options, text }) => {
  expect(formatValueLabels(['A', 'B', 'C'], options, 'de')).toBe(text)
})
