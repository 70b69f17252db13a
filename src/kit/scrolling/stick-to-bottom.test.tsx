import { afterEach, expect, test } from 'vitest'
import { createStickToBottom, type StickToBottomOptions } from './stick-to-bottom.ts'
import { untilResting } from './testing/wheel.ts'

const ends: (() => void)[] = []
afterEach(() => {
  for (const end of ends.splice(0)) end()
})

/** A log of rows in a padded box, 200 px high. */
function makeLog(heights: readonly number[], options?: StickToBottomOptions) {
  const scroller = document.body.appendChild(document.createElement('div'))
  scroller.style.cssText = 'height: 200px; overflow: auto'
  const box = scroller.appendChild(document.createElement('div'))
  box.style.padding = '8px'
  const makeRow = (height: number) => {
    const row = document.createElement('div')
    row.style.height = `${height}px`
    return row
  }
  box.append(...heights.map(makeRow))
  const stick = createStickToBottom(options)
  const disconnect = stick.connect(scroller)
  ends.push(disconnect, () => scroller.remove())
  const row = (index: number) => {
    const found = box.children[index]
    if (!(found instanceof HTMLElement)) throw new Error('There is no such row.')
    return found
  }
  const scrollTo = async (top: number) => {
    await untilResting(scroller)
    scroller.scrollTop = top
    await untilResting(scroller)
  }
  return { scroller, box, stick, makeRow, row, scrollTo, disconnect }
}
const fifty = (count: number) => Array.from({ length: count }, () => 50)
const distanceToEnd = ({ scrollHeight, clientHeight, scrollTop }: Element) => scrollHeight - clientHeight - scrollTop

test('what comes in below is followed at the end, and noted further up', async () => {
  const { scroller, box, stick, makeRow, scrollTo } = makeLog(fifty(10))
  const states: unknown[] = []
  stick.subscribe(() => states.push(stick.get()))
  box.append(makeRow(50))
  await untilResting(scroller)
  expect([distanceToEnd(scroller), states]).toEqual([0, []])

  await scrollTo(100)
  box.append(makeRow(50))
  await untilResting(scroller)
  expect([scroller.scrollTop, stick.get()]).toEqual([100, { following: false, atBottom: false, unseen: true }])
  await scrollTo(scroller.scrollHeight - 200 - 20)
  expect(stick.get()).toEqual({ following: true, atBottom: true, unseen: false })
  expect(stick.get()).toBe(states.at(-1))
})

test.each<[string, (log: ReturnType<typeof makeLog>) => void, { by: number; unseen: boolean }]>([
  ['a row above grows', ({ row }) => row(0).style.setProperty('height', '90px'), { by: 40, unseen: false }],
  ['rows come in above', ({ box, makeRow }) => box.prepend(makeRow(70), makeRow(30)), { by: 100, unseen: false }],
  ['a row above goes', ({ row }) => row(1).remove(), { by: -50, unseen: false }],
  ['a row above is hidden', ({ row }) => row(1).style.setProperty('display', 'none'), { by: -50, unseen: false }],
  ['the row itself goes', ({ row }) => row(5).remove(), { by: 0, unseen: false }],
  [
    'older rows are announced',
    ({ stick, box, makeRow }) => {
      stick.prepend()
      box.prepend(makeRow(70))
    },
    { by: 70, unseen: false },
  ],
])('what is read stays in its place when %s', async (_, change, { by, unseen }) => {
  const log = makeLog(fifty(20))
  await log.scrollTo(270)
  change(log)
  await untilResting(log.scroller)
  expect(log.scroller.scrollTop).toBe(270 + by)
  expect(log.stick.get()).toEqual({ following: false, atBottom: false, unseen })
})

test('what is read stays in its place when a row above goes and the browser has to cut the view off', async () => {
  const { scroller, row, scrollTo, stick } = makeLog(fifty(10), { threshold: 4 })
  await scrollTo(310)
  const reading = row(6)
  const before = reading.getBoundingClientRect().top
  row(0).style.height = '10px'
  await untilResting(scroller)
  expect([reading.getBoundingClientRect().top - before, stick.get().following]).toEqual([0, false])
})

const wheelUp = () => new WheelEvent('wheel', { deltaY: -10, bubbles: true })
const press = (key: string) => new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
test.each<[string, boolean, (log: ReturnType<typeof makeLog>) => void]>([
  ['the wheel up', false, ({ row }) => row(0).dispatchEvent(wheelUp())],
  ['the wheel down', true, ({ row }) => row(0).dispatchEvent(new WheelEvent('wheel', { deltaY: 10, bubbles: true }))],
  ['a key that leads up', false, ({ scroller }) => scroller.dispatchEvent(press('PageUp'))],
  ['another key', true, ({ scroller }) => scroller.dispatchEvent(press('a'))],
  [
    'such a key in a text field',
    true,
    ({ row }) => row(0).appendChild(document.createElement('textarea')).dispatchEvent(press('ArrowUp')),
  ],
  [
    'the wheel in code that scrolls by itself',
    true,
    ({ row }) => {
      row(9).style.overflow = 'auto'
      row(9).innerHTML = '<div style="height: 500px"></div>'
      row(9).scrollTop = 100
      row(9).firstElementChild?.dispatchEvent(wheelUp())
    },
  ],
  [
    'the wheel where nothing overflows',
    true,
    ({ box, scroller }) => {
      box.replaceChildren()
      scroller.dispatchEvent(wheelUp())
    },
  ],
])('%s: the end is still followed: %s', (_, follows, act) => {
  const log = makeLog(fifty(10))
  act(log)
  expect(log.stick.get().following).toBe(follows)
})

test('the first pixels of a smooth scroll away from the end are not taken back', async () => {
  const { scroller, box, makeRow, stick, scrollTo } = makeLog(fifty(10))
  scroller.dispatchEvent(wheelUp())
  await scrollTo(scroller.scrollTop - 3)
  const top = scroller.scrollTop
  box.append(makeRow(50))
  await untilResting(scroller)
  expect([scroller.scrollTop, stick.get().following]).toEqual([top, false])
})

test('a smooth way to the end follows it on the way, and a log may begin at its start', async () => {
  const { scroller, stick, disconnect, box, makeRow } = makeLog(fifty(100), { initial: false })
  await untilResting(scroller)
  expect([scroller.scrollTop, stick.get()]).toEqual([0, { following: false, atBottom: false, unseen: false }])
  const states = new Set<boolean>()
  scroller.addEventListener('scroll', () => states.add(stick.get().following))
  stick.scrollToBottom({ behavior: 'smooth' })
  await expect.poll(() => distanceToEnd(scroller)).toBe(0)
  expect([...states]).toEqual([true])
  disconnect()
  box.append(makeRow(50))
  await untilResting(scroller)
  expect(distanceToEnd(scroller)).toBe(50)
})

test('a row that was asked for is reached and kept while rows come in above it, until the person goes elsewhere', async () => {
  const { scroller, box, row, makeRow, stick } = makeLog(fifty(100))
  row(30).id = 'asked'
  const topOfAsked = () => {
    const asked = box.querySelector('#asked')?.getBoundingClientRect().top ?? NaN
    return Math.round(asked - scroller.getBoundingClientRect().top)
  }
  const start = scroller.scrollTop
  stick.show(row(30))
  await expect.poll(() => scroller.scrollTop).toBeLessThan(start)
  row(30).replaceWith(row(30).cloneNode())
  box.prepend(makeRow(400))
  await expect.poll(topOfAsked).toBe(75)
  await untilResting(scroller)
  row(20).style.height = '150px'
  await untilResting(scroller)
  expect(topOfAsked()).toBe(75)

  scroller.dispatchEvent(new WheelEvent('wheel', { deltaY: 10, bubbles: true }))
  scroller.scrollTop += 1000
  await untilResting(scroller)
  box.prepend(makeRow(60))
  await untilResting(scroller)
  expect(topOfAsked()).toBe(75 - 1000)
})
