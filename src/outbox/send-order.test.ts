import { expect, test } from 'vitest'
import { freeEntries } from './send-order.ts'

test.each([
  { queue: ['a', 'a', 'b'], free: [0, 2] },
  { queue: ['a b', 'b c', 'c', 'd'], free: [0, 3] },
  { queue: ['', '', 'a'], free: [0, 1, 2] },
])('of entries that touch $queue, those at $free may be sent', ({ queue, free }) => {
  const entries = queue.map((things, index) => ({ index, things: things.split(' ').filter(Boolean) }))
  expect(freeEntries(entries, ({ things }) => things).map(({ index }) => index)).toEqual(free)
})
