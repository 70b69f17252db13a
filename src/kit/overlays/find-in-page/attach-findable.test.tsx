import { afterEach, expect, test } from 'vitest'
import { attachFindable } from './attach-findable.ts'
import type { FindableSlot } from './findable-list.ts'

const ROW = 20
const hosts: HTMLElement[] = []
afterEach(() => {
  for (const host of hosts.splice(0)) host.remove()
  location.hash = ''
})

/** A list of 250 rows that renders those from 100 to 140, until it is told to reveal another. */
function makeList({ hasSlots = false } = {}) {
  const names = Array.from({ length: 250 }, (_, index) => `row ${index}`)
  const scroller = document.body.appendChild(document.createElement('div'))
  hosts.push(scroller)
  scroller.style.cssText = 'position: relative; height: 200px; overflow: auto'
  const inner = scroller.appendChild(document.createElement('div'))
  inner.style.height = `${250 * ROW}px`
  let range: readonly [number, number] = [0, -1]
  const elements = new Map<number, HTMLElement>()
  const slots = new Map<number, FindableSlot[]>()
  const render = (first: number, last: number) => {
    range = [first, last]
    for (const row of elements.values()) row.remove()
    elements.clear()
    slots.clear()
    for (let index = first; index <= last; index++) {
      const row = inner.appendChild(document.createElement('div'))
      row.style.cssText = `position: absolute; top: ${index * ROW}px; height: ${ROW}px`
      elements.set(index, row)
      if (hasSlots) slots.set(index, [{ el: row }])
    }
  }
  render(100, 140)
  const mirror = attachFindable(
    {
      count: () => names.length,
      key: index => names[index] ?? '',
      pieces: index => [names[index] ?? ''],
      horizontal: () => false,
      scroller: () => scroller,
      items: () => Array.from(elements.keys(), index => ({ index })),
      range: () => range,
      elements,
      slots,
      place: index => ({ start: index * ROW - scroller.scrollTop, size: ROW }),
      reveal: index => {
        scroller.scrollTop = index * ROW - 90
        render(index - 10, index + 10)
      },
    },
    scroller,
  )
  if (!mirror) throw new Error('The browser of the tests tells of matches.')
  const layers = () =>
    Array.from(scroller.querySelectorAll('[data-findable-layer]'), layer =>
      Array.from(layer.children, ({ children }) => `${children.length} from ${children[0]?.textContent ?? '-'}`),
    )
  return { names, scroller, render, mirror, layers, elements }
}

test('the copies lie around the rendered rows', () => {
  const { mirror, render, layers } = makeList()
  expect(layers()).toEqual([
    ['100 from row 0', '0 from -'],
    ['59 from row 141', '50 from row 200'],
  ])
  render(110, 150)
  mirror.sync()
  expect(layers()).toEqual([
    ['100 from row 0', '10 from row 100'],
    ['49 from row 151', '50 from row 200'],
  ])
  render(195, 235)
  mirror.sync()
  expect(layers()).toEqual([['100 from row 0', '95 from row 100'], ['14 from row 236']])
  render(0, 30)
  mirror.sync()
  expect(layers()).toEqual([['0 from -'], ['69 from row 31', '100 from row 100', '50 from row 200']])
})

test('rows that come and go leave the copies of the others alone', () => {
  const { names, scroller, mirror, render } = makeList()
  const copies = () => Array.from(scroller.querySelectorAll('[data-findable-layer] > * > *'))
  const texts = () => copies().map(({ textContent }) => textContent)
  const before = new Set(copies())
  names.push('new')
  mirror.sync()
  names.unshift('old 1', 'old 2')
  mirror.sync()
  expect(texts()).toEqual([...names.slice(0, 100), ...names.slice(141)])
  expect(copies().filter(copy => before.has(copy))).toHaveLength(before.size - 2)
  names.splice(0, 30)
  names.splice(20, 0, ...Array.from({ length: 150 }, (_, index) => `between ${index}`))
  render(60, 90)
  mirror.refresh()
  expect(texts()).toEqual([...names.slice(0, 60), ...names.slice(91)])
  names.length = 0
  render(0, -1)
  mirror.sync()
  expect(texts()).toEqual([])
})

test.each([
  ['becomes the text of the row', true],
  ['lies over the row', false],
])('what the search finds %s', async (_, hasSlots) => {
  const { scroller, mirror, elements } = makeList({ hasSlots })
  expect(elements.get(120)?.textContent).toBe(hasSlots ? 'row 120' : '')
  const copy = [...scroller.querySelectorAll('[hidden]')].findLast(({ textContent }) => textContent === 'row 230')
  if (copy) copy.id = 'found'
  // A link leads to hidden text like a match of the search.
  location.hash = 'found'
  await expect.poll(() => elements.get(230)?.textContent).toBe('row 230')
  const { top } = scroller.getBoundingClientRect()
  const row = elements.get(230)?.getBoundingClientRect()
  expect(row && row.top >= top && row.bottom <= top + 200).toBe(true)
  expect(mirror.matching()).toBe(hasSlots ? -1 : 230)
  mirror.release()
  expect(elements.get(230)?.textContent).toBe(hasSlots ? 'row 230' : '')
  mirror.detach()
  expect(scroller.querySelector('[data-findable-layer]')).toBeNull()
})
