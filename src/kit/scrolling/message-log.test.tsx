import { expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { createMessageLog, LOAD_MORE, type LogRow } from './testing/message-log.tsx'
import { turnWheel, untilResting } from './testing/wheel.ts'

const REAL_PX = 100
const rowsFrom = (first: number, last: number): readonly LogRow[] =>
  Array.from({ length: last - first }, (_, index) => ({ key: `row ${first + index}`, height: REAL_PX }))

const setups = [
  { name: 'the list first', isListFirst: true },
  { name: 'the list last', isListFirst: false },
  { name: 'the list first and its texts findable', isListFirst: true, findable: true },
  { name: 'the list last and its texts findable', isListFirst: false, findable: true },
]

/** A log of rows that are guessed to be 64 px high, and rest at its end. */
async function showLog(setup: Parameters<typeof createMessageLog>[0], rows: readonly LogRow[]) {
  const log = createMessageLog(setup)
  const { host, rerender } = render(<log.Log rows={rows} />)
  const scroller = host.querySelector<HTMLElement>('[data-log]')
  if (!scroller) throw new Error('There is no log.')
  await expect.poll(() => scroller.childElementCount).toBe(setup?.findable ? 3 : 1)
  await untilResting(scroller)
  const rowAt = (y: number) => {
    const { left, top } = scroller.getBoundingClientRect()
    const row = document.elementFromPoint(left + 10, top + y)
    if (!row?.matches('[data-row]')) throw new Error('No row shows there.')
    return row
  }
  return { ...log, scroller, rowAt, show: (next: readonly LogRow[]) => rerender(<log.Log rows={next} />) }
}
/** A frame's callbacks run before it is laid out; by those of the next one it has been painted. */
async function painted() {
  await new Promise(requestAnimationFrame)
  await new Promise(requestAnimationFrame)
}
const topOf = (element: Element) => element.getBoundingClientRect().top
const distanceToEnd = ({ scrollHeight, clientHeight, scrollTop }: Element) => scrollHeight - clientHeight - scrollTop

test.each(setups)('rows move exactly with the wheel, with $name', async setup => {
  const { scroller, rowAt } = await showLog(setup, rowsFrom(0, 200))
  expect(distanceToEnd(scroller)).toBe(0)
  for (let step = 0; step < 12; step++) {
    const row = rowAt(300)
    const before = topOf(row)
    await turnWheel(scroller, -100)
    await untilResting(scroller)
    expect(topOf(row) - before).toBe(100)
  }
})

test.each(setups)('older rows move nothing that shows, with $name', async setup => {
  const withFirst = (first: number) => [{ key: LOAD_MORE, height: 40 }, ...rowsFrom(first, 200)]
  const { scroller, rowAt, show, stick } = await showLog(setup, withFirst(100))
  for (const { wheel, first } of [
    { wheel: -2000, first: 50 },
    { wheel: -20_000, first: 0 },
  ]) {
    await turnWheel(scroller, wheel)
    await untilResting(scroller)
    const row = rowAt(100)
    const before = topOf(row)
    const seen = new Set<number>()
    show(withFirst(first))
    for (let frame = 0; frame < 8; frame++) {
      await new Promise(requestAnimationFrame)
      seen.add(topOf(row) - before)
    }
    // It is the same element all the time, with its focus and what plays in it.
    expect([row.isConnected, rowAt(100) === row, ...seen]).toEqual([true, true, 0])
    expect(stick.get().following).toBe(false)
  }
})

test.each([
  { wheel: -60, side: 'above', reads: 'row 60' },
  { wheel: 60, side: 'below', reads: 'row 39' },
])('rows that fill a gap in view come in $side what is read', async ({ wheel, reads }) => {
  const gap = { key: LOAD_MORE, height: 40 }
  const { scroller, show, list, stick } = await showLog({}, [...rowsFrom(0, 40), gap, ...rowsFrom(60, 100)])
  stick.release()
  for (let frame = 0; frame < 6; frame++) {
    list.scrollToIndex(40, { align: 'center' })
    await new Promise(requestAnimationFrame)
  }
  await turnWheel(scroller, wheel)
  await untilResting(scroller)
  const row = scroller.querySelector(`[data-row="${reads}"]`)
  if (!row) throw new Error('The gap is out of view.')
  const before = topOf(row)
  show([...rowsFrom(0, 40), gap, ...rowsFrom(50, 100)])
  await untilResting(scroller)
  show(rowsFrom(0, 100))
  await untilResting(scroller)
  expect(topOf(row) - before).toBe(0)
})

test.each(setups)('a row that goes above moves nothing that shows, with $name', async setup => {
  const { scroller, rowAt, show } = await showLog(setup, rowsFrom(0, 100))
  await turnWheel(scroller, -1000)
  await untilResting(scroller)
  const row = rowAt(5)
  const before = topOf(row)
  show([...rowsFrom(0, 40), ...rowsFrom(41, 100)])
  await untilResting(scroller)
  expect(topOf(row) - before).toBe(0)
})

test.each(setups)(
  'the end stays in view while the last row grows, until the wheel leaves it, with $name',
  async setup => {
    const rows = rowsFrom(0, 50)
    const { scroller, show, stick } = await showLog(setup, rows)
    let height = REAL_PX
    const grow = async () => {
      height += 30
      show([...rows.slice(0, -1), { key: 'row 49', height }])
      await painted()
    }
    for (let step = 0; step < 5; step++) {
      await grow()
      expect(distanceToEnd(scroller)).toBe(0)
    }
    await turnWheel(scroller, -100)
    await grow()
    await grow()
    await untilResting(scroller)
    expect(stick.get()).toEqual({ following: false, atBottom: false, unseen: true })
    // The first of the two may still have come before the wheel.
    expect(distanceToEnd(scroller)).toBeGreaterThanOrEqual(130)
  },
)

test('a row that is taller than the view can grow while it is read', async () => {
  const rows = rowsFrom(0, 50)
  const { scroller, rowAt, show } = await showLog({}, [...rows, { key: 'answer', height: 2000 }])
  await turnWheel(scroller, -500)
  await untilResting(scroller)
  const row = rowAt(300)
  const before = topOf(row)
  show([...rows, { key: 'answer', height: 2400 }])
  await untilResting(scroller)
  expect([row.textContent, topOf(row) - before]).toEqual(['answer', 0])
})

test.each(setups)('a row comes to the middle, near or far, with $name', async setup => {
  const { list, stick, scroller } = await showLog(setup, rowsFrom(0, 200))
  for (const index of [188, 60, 55]) {
    stick.release()
    for (let frame = 0; frame < 6; frame++) {
      list.scrollToIndex(index, { align: 'center' })
      await new Promise(requestAnimationFrame)
    }
    await untilResting(scroller)
    const row = scroller.querySelector(`[data-row="row ${index}"]`)
    // The 16 px before the rows don't count as a part of the view.
    expect(row && topOf(row) - topOf(scroller)).toBe((600 + 16 - REAL_PX) / 2)
  }
})
