import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createTypeahead } from './typeahead.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Types on a list as a person does, who sees each found item highlighted; a number waits that long. */
function typeOn(labels: readonly string[], start: string, keys: readonly (string | number)[]) {
  const search = createTypeahead()
  let current = labels.indexOf(start)
  for (const key of keys) {
    if (typeof key === 'number') vi.advanceTimersByTime(key)
    else {
      const found = search(key, labels, current)
      if (found >= 0) current = found
    }
  }
  return labels[current]
}

const fruit = ['Apple', 'Banana', 'Blueberry', 'Cherry', '', 'new york', 'New jersey']

test.each([
  { from: 'Banana', keys: ['b'], to: 'Blueberry' },
  { from: 'Banana', keys: ['b', 'b'], to: 'Banana' },
  { from: 'Banana', keys: ['b', 'l'], to: 'Blueberry' },
  { from: 'Banana', keys: ['b', 'a'], to: 'Banana' },
  { from: 'Banana', keys: ['b', 500, 'c'], to: 'Cherry' },
  { from: 'Banana', keys: ['b', 499, 'c'], to: 'Blueberry' },
  { from: 'Apple', keys: ['n', 'e', 'w', ' ', 'j'], to: 'New jersey' },
  { from: 'Apple', keys: [' ', 'Enter'], to: 'Apple' },
  { from: '', keys: ['b'], to: 'Banana' },
])('$keys leads from "$from" to $to', ({ from, keys, to }) => {
  expect(typeOn(fruit, from, keys)).toBe(to)
})

test('a space counts only once letters were typed', () => {
  const search = createTypeahead()
  expect(search(' ', ['a'], -1)).toBe(-1)
  expect(search.active()).toBe(false)
  search('a', ['a'], -1)
  expect(search.active()).toBe(true)
  search.reset()
  expect(search.active()).toBe(false)
})
