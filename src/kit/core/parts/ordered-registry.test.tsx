import { afterEach, expect, test } from 'vitest'
import { sortByDocumentOrder } from './document-order.ts'
import { createOrderedRegistry } from './ordered-registry.ts'

const host = document.createElement('div')
afterEach(() => host.replaceChildren())

/** Lists of numbered items: one element below the host for each list, one below that for each item. */
function place(...lists: number[]) {
  document.body.append(host)
  let count = 0
  for (const length of lists) {
    const list = host.appendChild(document.createElement('ul'))
    for (let index = 0; index < length; index++) {
      list.appendChild(document.createElement('li')).textContent = String(count++)
    }
  }
  return [...host.querySelectorAll('li')].map(el => ({ key: el.textContent, el }))
}
const keysOf = (entries: readonly { key: string }[]) => entries.map(({ key }) => Number(key))
const upTo = (count: number) => Array.from({ length: count }, (_, index) => index)

test.each([
  { name: 'siblings', lists: [6] },
  { name: 'a few in two lists', lists: [3, 3] },
  { name: 'many in two lists', lists: [10, 10] },
])('sorts by place in the document: $name', ({ lists }) => {
  const entries = place(...lists)
  const mixed = entries.toReversed()
  expect(keysOf(sortByDocumentOrder(mixed))).toEqual(upTo(entries.length))
})

test('finds the order among many strangers, and keeps a list that is in order', () => {
  const entries = place(400)
  expect(sortByDocumentOrder(entries)).toBe(entries)
  const far = [entries[399], entries[0], entries[200]].filter(entry => entry !== undefined)
  expect(keysOf(sortByDocumentOrder(far))).toEqual([0, 200, 399])
})

test('a registry follows what comes, goes, moves and is replaced', () => {
  const entries = place(40, 40)
  const registry = createOrderedRegistry<(typeof entries)[number]>()
  const late = entries.filter((_, index) => index % 39 === 5)
  const removes = entries.filter(entry => !late.includes(entry)).map(entry => registry.add(entry))
  expect(registry.list()).toHaveLength(78)
  expect(registry.list()).toBe(registry.list())

  const removeLate = late.map(entry => registry.add(entry))
  expect(keysOf(registry.list())).toEqual(upTo(80))

  removeLate.forEach(remove => remove())
  expect(keysOf(registry.list())).toEqual(upTo(80).filter(key => key % 39 !== 5))

  host.firstElementChild?.before(host.lastElementChild ?? '')
  expect(keysOf(registry.list())[0]).toBe(40)

  const [first, second] = entries
  if (!first || !second) throw new Error('no entries')
  const replacement = { key: '0', el: second.el }
  registry.add(replacement)
  removes[0]?.()
  expect(registry.get('0')).toBe(replacement)
})

test('an element outside the document is left out until it comes back', () => {
  const entries = place(3)
  const registry = createOrderedRegistry<(typeof entries)[number]>()
  entries.forEach(entry => registry.add(entry))
  const [first] = entries
  first?.el.remove()
  expect(keysOf(registry.list())).toEqual([1, 2])
  host.firstElementChild?.append(first?.el ?? '')
  expect(keysOf(registry.list())).toEqual([1, 2, 0])
})
