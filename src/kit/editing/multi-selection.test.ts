import { expect, it } from 'vitest'
import { insertionIndex } from './insertion-index.ts'
import { createMultiSelection } from './multi-selection.ts'

const setup = ({ selected = '', order = 'abcde', accepts = true } = {}) => {
  const list = { keys: selected.split(''), order: order.split(''), changes: 0 }
  const selection = createMultiSelection<undefined>({
    keys: () => list.keys,
    set: keys => {
      list.changes++
      if (accepts) list.keys = [...keys]
      return accepts
    },
    order: () => list.order,
    selectable: key => key !== 'x',
  })
  return { list, selection, selected: () => list.keys.join('') }
}

it('selects the range from where the last single selection was made', () => {
  const { list, selection, selected } = setup({ order: 'abxcde' })
  selection.replace('b', undefined)
  selection.extend('d', {}, undefined)
  expect(selected()).toBe('bcd')
  selection.extend('a', {}, undefined)
  expect(selected()).toBe('ab')
  list.order = ['a', 'c', 'd', 'e']
  selection.extend('d', { from: 'c' }, undefined)
  expect(selected()).toBe('cd')
  expect(selection.anchor()).toBe('c')
})

it('adds a range to what was selected when its anchor was set', () => {
  const { list, selection, selected } = setup({ selected: 'e' })
  selection.setAnchor('b')
  selection.extend('d', { additive: true }, undefined)
  expect(selected()).toBe('ebcd')
  selection.extend('c', { additive: true }, undefined)
  expect(selected()).toBe('ebc')
  selection.extend('c', { additive: true }, undefined)
  expect(list.changes).toBe(2)
  selection.resetAnchor()
  expect(selection.anchor()).toBeNull()
})

it('toggles single keys, and leaves out what cannot be selected', () => {
  const { selection, selected } = setup({ selected: 'a' })
  for (const key of ['c', 'a', 'x']) selection.toggle(key, undefined)
  expect(selected()).toBe('c')
  expect(selection.anchor()).toBe('a')
  const refused = setup({ accepts: false })
  refused.selection.toggle('c', undefined)
  expect(refused.selection.anchor()).toBeNull()
})

it.each([
  ['the rest', { selected: 'cx', order: 'abcx' }, 'cxab'],
  ['none of them when all are', { selected: 'cbax', order: 'abcx' }, 'x'],
  ['nothing in an empty list', { selected: 'a', order: '' }, 'a'],
])('toggles all by selecting %s', (_, list, expected) => {
  const { selection, selected } = setup(list)
  selection.toggleAll(undefined)
  expect(selected()).toBe(expected)
})

it('counts the positions before the pointer', () => {
  expect(insertionIndex([10, 30, 50], 40)).toBe(2)
  expect(insertionIndex([50, 30, 10], 40, { reversed: true })).toBe(1)
})
