import { expect, test } from 'vitest'
import { defineComponent } from '../declaring/define-component.ts'
import { partSelects, subscribeEntry } from './selections.ts'
import { subscribePart } from '../parts/bind-part.ts'
import { createStore, renderCount, touchStore } from './store.ts'

test.each([
  ['a list with the same elements', { list: ['a'] }, []],
  ['NaN over NaN', { number: Number.NaN }, []],
  ['+0 over -0', { zero: 0 }, ['zero']],
  ['another object', { object: {} }, ['object']],
  ['one real change among equal values', { list: ['a'], zero: 1 }, ['zero']],
])('%s', (_, partial, changed) => {
  const store = createStore<Record<string, unknown>>({ list: ['a'], number: Number.NaN, zero: -0, object: {} })
  const heard: unknown[] = []
  store.subscribe((_liveOnly, _quiet, keys) => heard.push(...keys))
  store.set(partial)
  expect(heard).toEqual(changed)
  if (changed.length > 0) expect(store.get()).toMatchObject(partial)
})

test('changes of live keys alone are no renders', () => {
  const store = createStore({ highlighted: 'a', open: false }, new Set(['highlighted']))
  const heard: boolean[] = []
  store.subscribe(liveOnly => heard.push(liveOnly))
  store.set({ highlighted: 'b' })
  expect(renderCount(store)).toBe(0)
  store.set({ highlighted: 'c', open: true })
  touchStore(store)
  expect(renderCount(store)).toBe(2)
  expect(heard).toEqual([true, false, false])
})

test('who leaves or joins while others are told of a change does not hear of it', () => {
  const store = createStore({ count: 0 })
  const heard: string[] = []
  store.subscribe(() => {
    stop()
    store.subscribe(() => heard.push('late'))
  })
  const stop = store.subscribe(() => heard.push('gone'))
  store.set({ count: 1 })
  expect(heard).toEqual([])
})

test('a view shows its state, also within another one, and ends when its function throws', () => {
  const store = createStore({ name: 'real' })
  const names = store.view({ name: 'outer' }, () => [
    store.view({ name: 'inner' }, () => store.get().name),
    store.get().name,
  ])
  expect(names).toEqual(['inner', 'outer'])
  expect(() =>
    store.view({ name: 'broken' }, () => {
      throw new Error('no')
    }),
  ).toThrow('no')
  expect(store.get().name).toBe('real')
})

test('followed values become real before a write on top of them', () => {
  const store = createStore({ value: 'old', count: 0 })
  let derived = { value: 'shown' }
  store.follow(() => derived)
  expect([store.get().value, store.raw.value]).toEqual(['shown', 'old'])
  expect(store.get()).toBe(store.get())
  store.set({ count: 1 })
  expect(store.raw).toEqual({ value: 'shown', count: 1 })
  derived = { value: 'next' }
  store.set({ value: 'written' })
  expect(store.raw.value).toBe('written')
})

const list = defineComponent({
  name: 'list',
  state: () => ({
    highlighted: null as string | null,
    value: [] as string[],
    codes: {} as Record<string, string>,
    open: false,
  }),
  api: () => ({}),
  slots: define => ({
    item: define({
      props: { value: 'string' },
      selects: partSelects({
        highlighted: view => [view.key],
        value: view => [view.key],
        codes: view => [view.key],
        open: [],
      }),
    }),
    root: define({}),
  }),
})

test.each([
  ['the highlight moves', { highlighted: 'b' }, 'ab'],
  ['the highlight goes', { highlighted: null }, 'a'],
  ['one element of a list is replaced', { value: ['a', 'd', 'c'] }, 'bd'],
  ['an entry of an object is new', { codes: { a: '1', c: '1' } }, 'c'],
  ['a key changes that concerns no item', { open: true }, ''],
])('tells only the parts that show it when %s', (_, partial, keys) => {
  const instance = list({ id: 'list' })
  instance.store.set({ highlighted: 'a', value: ['a', 'b', 'c'], codes: { a: '1' } })
  const heard: string[] = []
  for (const value of ['a', 'b', 'c', 'd']) subscribePart(instance.part('item', { value }), () => heard.push(value))
  let roots = 0
  subscribePart(instance.part('root'), () => roots++)
  instance.store.set(partial)
  expect(heard.sort().join('')).toBe(keys)
  expect(roots).toBe(1)
  touchStore(instance.store)
  expect(heard.slice(-4)).toHaveLength(4)
})

test('a selection of one entry ends exactly once', () => {
  const store = createStore({ value: 'a' })
  const heard: string[] = []
  const listener = () => heard.push('told')
  const stop = subscribeEntry(store, 'value', 'b', listener)
  subscribeEntry(store, 'value', 'b', listener)
  stop()
  stop()
  store.set({ value: 'b' })
  expect(heard).toEqual(['told'])
})

test('the signature of a selection follows its entries', () => {
  const selects = partSelects({ value: (view: { props: { of?: unknown } }) => [view.props.of] })
  const part = list({ id: 'list' }).part('item', { value: 'a' })
  const signatures = [1, '1', null, true, 'a'].map(of => selects.selectionSignature(part, { of }))
  expect(new Set(signatures).size).toBe(5)
  expect(selects.selectionSignature(part, { of: 'a' })).toBe(signatures.at(-1))
})
