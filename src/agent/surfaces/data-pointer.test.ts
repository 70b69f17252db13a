import { expect, test } from 'vitest'
import { setDataAtPointer, valueAtPointer } from './data-pointer.ts'

test.each([
  ['', { a: 1 }, { a: 1 }],
  ['/', { a: 1 }, { a: 1 }],
  ['/a~1b', { 'a/b': 1 }, 1],
  ['/a~01', { 'a~1': 1 }, 1],
  ['/a/', { a: { '': 1 } }, 1],
  ['/items/1', { items: ['x', 'y'] }, 'y'],
  ['/a/b', { a: null }, undefined],
  ['/a/b', {}, undefined],
  ['/toString', {}, undefined],
])('%s in %j reads %j', (pointer, data, value) => expect(valueAtPointer(data, pointer)).toEqual(value))

test.each([
  // pointer, value, data before, data after
  ['/', 5, { a: 1 }, 5],
  ['/', null, { a: 1 }, null],
  ['/a/b', 1, null, { a: { b: 1 } }],
  ['/a/0', 1, {}, { a: { 0: 1 } }],
  ['/count/x', 1, { count: 5 }, { count: 5 }],
  ['/count/x', 1, { count: null }, { count: { x: 1 } }],
  ['/a/b', null, { a: { b: 1, c: 2 } }, { a: { c: 2 } }],
  ['/a/b', null, {}, {}],
  ['/a/b', null, { a: {} }, { a: {} }],
  ['/a/b', null, { a: null }, { a: null }],
  ['/items/01', 1, { items: [0] }, { items: [0] }],
  ['/items/-', 1, { items: [0] }, { items: [0] }],
  ['/items/10001', 1, { items: [0] }, { items: [0] }],
  ['/constructor/prototype/x', 1, {}, {}],
  ['/__proto__', 1, {}, {}],
])('%s = %j in %j', (pointer, value, before, after) => {
  const original = structuredClone(before)
  expect(setDataAtPointer(before, pointer, value)).toEqual(after)
  expect(before).toEqual(original)
})

test('a list keeps its empty places, and what was not touched stays the same', () => {
  const before = { items: ['a', 'b'], other: {} }
  const after = setDataAtPointer(before, '/items/3', 'd') as typeof before
  expect([after.items.length, 2 in after.items]).toEqual([4, false])
  expect(after.other).toBe(before.other)
  const shorter = setDataAtPointer(before, '/items/0', null) as typeof before
  expect([shorter.items.length, 0 in shorter.items, shorter.items[1]]).toEqual([2, false, 'b'])
})

test('what a person clears stays as null', () => {
  expect(setDataAtPointer({ a: 1 }, '/a', null, 'store-null')).toEqual({ a: null })
  expect(setDataAtPointer({}, '/a/b', null, 'store-null')).toEqual({ a: { b: null } })
})
