import { afterEach, expect, test } from 'vitest'
import { createVirtualList, type VirtualListOptions } from './virtual-list.ts'
import { untilResting } from './testing/wheel.ts'

const ends: (() => void)[] = []
afterEach(() => {
  for (const end of ends.splice(0)) end()
  location.hash = ''
})

/** A list in an element 200 px high that draws itself; its rows are 50 px high unless told otherwise. */
function makeList(count: number, options: Partial<VirtualListOptions> = {}, { hasSlots = true } = {}) {
  const data = { count, heights: new Map<number, number>() }
  const list = createVirtualList({ count: () => data.count, estimate: () => 50, overscan: 1, ...options })
  const scroller = document.body.appendChild(document.createElement('div'))
  scroller.style.cssText = 'position: relative; height: 200px; overflow: auto; overflow-anchor: none'
  const box = scroller.appendChild(document.createElement('div'))
  box.style.cssText = 'position: relative'
  const rows = new Map<string | number, { readonly element: HTMLElement; readonly end: () => void }>()
  const draw = () => {
    box.style.height = `${list.size()}px`
    const items = list.items()
    for (const [key, row] of rows) {
      if (items.some(item => item.key === key)) continue
      row.end()
      row.element.remove()
      rows.delete(key)
    }
    for (const { key, index, start } of items) {
      const element = rows.get(key)?.element ?? box.appendChild(document.createElement('div'))
      element.style.cssText = `position: absolute; top: ${start}px; height: ${data.heights.get(index) ?? 50}px`
      if (rows.has(key)) continue
      const stops: (() => void)[] = []
      rows.set(key, { element, end: () => stops.forEach(stop => stop()) })
      if (hasSlots) stops.push(list.findableText(index, element))
      stops.push(list.measure(index, element))
    }
    list.measureDrawn()
  }
  ends.push(list.subscribe(draw), () => scroller.remove())
  draw()
  const connect = () => {
    const disconnect = list.connect(scroller, { findable: true })
    ends.push(disconnect)
    return disconnect
  }
  const scrollTo = async (top: number) => {
    scroller.scrollTop = top
    await untilResting(scroller)
  }
  const resize = async (index: number, height: number) => {
    data.heights.set(index, height)
    rows.get(String(index))?.element.style.setProperty('height', `${height}px`)
    await untilResting(scroller)
  }
  const indexes = () => list.items().map(({ index }) => index)
  return {
    data,
    list,
    scroller,
    connect,
    scrollTo,
    resize,
    indexes,
    row: (index: number) => rows.get(String(index))?.element,
  }
}

test('renders what shows, a little around it, and what is kept', async () => {
  const { list, connect, scrollTo, indexes } = makeList(100, { keep: () => [90, 3, 100] })
  connect()
  expect(indexes()).toEqual([0, 1, 2, 3, 4, 90])
  await scrollTo(1010)
  expect(indexes()).toEqual([3, 19, 20, 21, 22, 23, 24, 25, 90])
  expect(list.items()).toBe(list.items())
  expect([list.items()[1], list.size()]).toEqual([{ index: 19, key: '19', start: 950, size: 50 }, 5000])
})

test('the first rows and their length can be read as soon as they are there', () => {
  const { data, list, indexes } = makeList(0)
  expect([indexes(), list.size()]).toEqual([[], 0])
  data.count = 10
  expect([list.size(), indexes()]).toEqual([500, [0, 1]])
  expect(list.items()).toBe(list.items())
})

test('a row above that grows takes the view along, also where the list has yet to become longer', async () => {
  const { connect, scroller, scrollTo, resize, list } = makeList(20, { overscan: 3 })
  connect()
  await scrollTo(800)
  await resize(14, 90)
  expect([scroller.scrollTop, list.size()]).toEqual([840, 1040])
  await resize(19, 90)
  expect([scroller.scrollTop, list.size()]).toEqual([840, 1080])
})

test('asks for more once for each count, and for other data anew', async () => {
  let asked = 0
  const { data, list, connect, scrollTo } = makeList(8, { onEnd: () => asked++, endThreshold: 5 })
  const seen: number[] = []
  const note = async () => {
    await Promise.resolve()
    seen.push(asked)
  }
  await note()
  connect()
  await note()
  await scrollTo(100)
  await note()
  for (const count of [0, 8]) {
    data.count = count
    list.refresh()
  }
  await note()
  list.reset()
  await note()
  expect(seen).toEqual([0, 1, 1, 2, 3])
})

test('the rows in which a selection ends stay, and those between are there while it is copied', async () => {
  const { connect, scrollTo, indexes, row } = makeList(100)
  connect()
  await scrollTo(1000)
  const [first, last] = [row(20), row(22)]
  if (!first || !last) throw new Error('The rows are missing.')
  getSelection()?.setBaseAndExtent(last, 0, first, 0)
  await scrollTo(2000)
  expect(indexes().slice(0, 3)).toEqual([20, 22, 39])
  document.dispatchEvent(new ClipboardEvent('copy'))
  expect(indexes().slice(0, 4)).toEqual([20, 21, 22, 39])
  await expect.poll(() => indexes()[1]).toBe(22)
  getSelection()?.removeAllRanges()
  await scrollTo(3000)
  expect(indexes()[0]).toBe(59)
})

test('the row that somebody works in stays', async () => {
  const { connect, scrollTo, indexes, row } = makeList(100)
  connect()
  await scrollTo(1000)
  const button = row(21)?.appendChild(document.createElement('button'))
  button?.focus()
  await scrollTo(3000)
  expect([indexes().slice(0, 2), document.activeElement]).toEqual([[21, 59], button])
})

test.each([
  ['becomes the text of its row', true],
  ['marks its row', false],
])('what the search finds far away %s', async (_, hasSlots) => {
  const findable = (index: number) => `row ${index}`
  const { connect, scroller, list, row } = makeList(500, { findable, scrollMargin: 10 }, { hasSlots })
  connect()
  await expect.poll(() => scroller.querySelectorAll('[data-findable-layer]').length).toBe(2)
  expect(row(1)?.textContent).toBe(hasSlots ? 'row 1' : '')
  const copy = [...scroller.querySelectorAll('[hidden]')].findLast(({ textContent }) => textContent === 'row 300')
  if (copy) copy.id = 'found'
  // A link leads to hidden text like a match of the search.
  location.hash = 'found'
  const found = () => list.items().filter(item => item.found)
  await expect.poll(found).toMatchObject([{ index: 300 }])
  await expect.poll(() => row(300)?.textContent).toBe('row 300')
  scroller.dispatchEvent(new PointerEvent('pointerdown'))
  expect(found()).toEqual([])
})

test('texts stay with the element that shows them last, with and without the search', async () => {
  const texts = ['one', 'two']
  const { list, connect, scroller } = makeList(1, { findable: () => texts }, { hasSlots: false })
  const [first, second] = [document.createElement('b'), document.createElement('b')]
  const shown = () => [first.textContent, second.textContent]
  const release = list.findableText(0, first, 1)
  expect(shown()).toEqual(['two', ''])
  const disconnect = connect()
  await expect.poll(() => scroller.querySelectorAll('[data-findable-layer]').length).toBe(2)
  release()
  list.findableText(0, second, 1)
  await Promise.resolve()
  expect(shown()).toEqual(['', 'two'])
  texts[1] = 'three'
  list.refresh()
  expect(shown()).toEqual(['', 'three'])
  disconnect()
  texts[1] = 'four'
  list.refresh()
  expect(shown()).toEqual(['', 'four'])
})
