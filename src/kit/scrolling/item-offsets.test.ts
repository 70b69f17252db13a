import { expect, test } from 'vitest'
import { createItemOffsets } from './item-offsets.ts'
import { type ScrollAlign, scrollTarget } from './scroll-target.ts'

test('measured sizes stay with their items', () => {
  let keys = ['a', 'b', 'c']
  const offsets = createItemOffsets({ count: () => keys.length, key: index => keys[index] ?? '', estimate: () => 10 })
  const starts = () => {
    offsets.update()
    return [...keys.keys()].map(offsets.startOf)
  }
  expect([offsets.measure(1, 25), offsets.measure(1, 25), offsets.measure(2, 0)]).toEqual([15, undefined, undefined])
  expect([starts(), offsets.total()]).toEqual([[0, 10, 35], 45])
  keys = ['new', ...keys]
  expect([starts(), offsets.total()]).toEqual([[0, 10, 20, 45], 55])
  expect([0, 19, 20, 44, 1000].map(offsets.firstBeyond)).toEqual([0, 1, 2, 2, 3])
  offsets.forget()
  expect(starts()).toEqual([0, 10, 20, 30])
})

test.each<[ScrollAlign, number, number | undefined]>([
  ['start', 300, 300],
  ['end', 300, 166],
  ['center', 300, 233],
  ['auto', 300, 166],
  ['auto', 50, 50],
  ['auto', 120, undefined],
])('"%s" scrolls to an item at %i', (align, start, target) => {
  // Of 200 px shown from 100 on, 16 lie before the items when the list is at its start.
  expect(scrollTarget({ start, size: 50 }, { offset: 100, size: 200, margin: 16 }, align)).toBe(target)
})
