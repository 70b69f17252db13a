import { createRef } from 'react'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { turnWheel, untilResting } from '#kit/scrolling/testing/wheel.ts'
import { render } from '#src/lib/testing/render.tsx'
import { MessageList } from './message-list.tsx'

type Item = { readonly key: string; readonly height: number }
type Shown = {
  items: readonly Item[]
  reset?: string
  toEnd?: number
  said?: number
  target?: { key: string; n: number }
}

const rowsFrom = (first: number, last: number): Item[] =>
  Array.from({ length: last - first }, (_, index) => ({ key: `row ${first + index}`, height: 100 }))
const drawRow = ({ key, height }: Item) => (
  <div data-row={key} style={{ height }}>
    {key}
  </div>
)

async function showList(first: Shown) {
  const scrollRef = createRef<HTMLDivElement>()
  const view = ({ items, reset = 'c1', toEnd = 0, said, target }: Shown) => (
    <div id="view" style={{ display: 'flex', height: 600, width: 400 }}>
      <MessageList textOf={({ key }) => key} draw={drawRow} {...{ items, reset, toEnd, said, target, scrollRef }} />
    </div>
  )
  const { host, rerender } = render(view(first))
  const log = scrollRef.current
  if (!log) throw new Error('There is no list.')
  await untilResting(log)
  return {
    host,
    log,
    show: (next: Shown) => rerender(view(next)),
    topOf: (key: string) => {
      const row = log.querySelector(`[data-row="${key}"]`)
      return row ? row.getBoundingClientRect().top - log.getBoundingClientRect().top : undefined
    },
    toEnd: () => log.scrollHeight - log.clientHeight - log.scrollTop,
    present: () => host.querySelector('button')?.hasAttribute('data-shown'),
  }
}

test('a place is shown from its end, and so is the next one', async () => {
  const { show, topOf, toEnd, log } = await showList({ items: rowsFrom(0, 100) })
  expect([topOf('row 99'), toEnd()]).toEqual([600 - 16 - 100, 0])
  await turnWheel(log, -2000)
  await untilResting(log)
  show({ items: rowsFrom(500, 560), reset: 'c2' })
  await new Promise(requestAnimationFrame)
  expect([topOf('row 559'), toEnd()]).toEqual([600 - 16 - 100, 0])
})

test('who is at the end stays there when all rows are others', async () => {
  const { show, toEnd, log, topOf } = await showList({ items: rowsFrom(0, 6) })
  show({ items: rowsFrom(500, 560).map(item => ({ ...item, height: 24 })) })
  await new Promise(resolve => setTimeout(resolve, 200))
  await untilResting(log)
  expect([topOf('row 559'), toEnd()]).toEqual([600 - 16 - 24, 0])
})

test('older and newer messages move nothing for a reader, who gets back to the present', async () => {
  const { show, topOf, log, present, host, toEnd } = await showList({ items: rowsFrom(100, 200) })
  expect(present()).toBe(false)
  await turnWheel(log, -3000)
  await untilResting(log)
  const before = topOf('row 155')
  show({ items: rowsFrom(0, 200) })
  await untilResting(log)
  show({ items: rowsFrom(0, 201) })
  await untilResting(log)
  expect(before).toBeDefined()
  expect([topOf('row 155'), present()]).toEqual([before, true])

  const button = host.querySelector('button')
  if (button) await userEvent.click(button)
  await untilResting(log)
  expect([topOf('row 200'), toEnd(), present(), document.activeElement]).toEqual([484, 0, false, log])
})

test('a longer text in the composer hides no message', async () => {
  const { topOf, log, host } = await showList({ items: rowsFrom(0, 100) })
  host.querySelector<HTMLElement>('#view')?.style.setProperty('--composer-h', '120px')
  await untilResting(log)
  expect(topOf('row 99')).toBe(600 - 16 - 120 - 100)
  await turnWheel(log, -60)
  await untilResting(log)
  host.querySelector('[data-row="row 99"]')?.scrollIntoView({ block: 'nearest' }) // as for what gets the focus
  expect(topOf('row 99')).toBe(600 - 120 - 100)
})

test('a jump brings a row that was never drawn to the middle', async () => {
  const items = rowsFrom(0, 1000)
  const { show, topOf, log, present } = await showList({ items })
  show({ items, target: { key: 'row 100', n: 1 } })
  await new Promise(resolve => setTimeout(resolve, 200))
  await untilResting(log)
  // The space before the rows doesn't count as a part of the view.
  expect([topOf('row 100'), present()]).toEqual([(600 + 16 - 100) / 2, true])
  show({ items: [...rowsFrom(-50, 0), ...items], target: { key: 'row 300', n: 2 } })
  expect(topOf('row 300')).toBe((600 + 16 - 100) / 2)
  show({ items: [...rowsFrom(-150, 0), ...items], target: { key: 'row 300', n: 2 } })
  await untilResting(log)
  expect(topOf('row 300')).toBe((600 + 16 - 100) / 2)
  show({ items, toEnd: 1 })
  await new Promise(requestAnimationFrame)
  expect(topOf('row 999')).toBe(484)
})

test('a jump to the last row ends where the list does, and stays there when others come', async () => {
  const items = rowsFrom(0, 1000)
  const { show, topOf, toEnd, log, present } = await showList({ items })
  await turnWheel(log, -3000)
  await untilResting(log)
  show({ items, target: { key: 'row 999', n: 1 } })
  await untilResting(log)
  expect([topOf('row 999'), toEnd(), present()]).toEqual([484, 0, false])
  await new Promise(resolve => setTimeout(resolve, 200))
  show({ items: rowsFrom(0, 1030), target: { key: 'row 999', n: 1 } })
  await untilResting(log)
  expect([topOf('row 999'), present()]).toEqual([484, true])
})

test('whoever was led to the last message sees what is said next', async () => {
  const target = { key: 'row 99', n: 1 }
  const { show, toEnd, log, present } = await showList({ items: rowsFrom(0, 100) })
  show({ items: rowsFrom(0, 100), target })
  await new Promise(resolve => setTimeout(resolve, 200))
  for (const said of [1, 2]) {
    show({ items: rowsFrom(0, 100 + said), said, target })
    await untilResting(log)
    expect([toEnd(), present()]).toEqual([0, false])
  }
})

test.each(['row 39', 'row 60'])('a jump to %s stays there when the gap beside it is filled', async key => {
  const { show, topOf, log } = await showList({ items: [...rowsFrom(0, 40), ...rowsFrom(60, 100)] })
  show({ items: [...rowsFrom(0, 40), ...rowsFrom(60, 100)], target: { key, n: 1 } })
  await new Promise(resolve => setTimeout(resolve, 200))
  const row = log.querySelector<HTMLElement>(`[data-row="${key}"]`)
  if (row) row.tabIndex = -1
  row?.focus({ preventScroll: true })
  show({ items: rowsFrom(0, 100), target: { key, n: 1 } })
  await untilResting(log)
  expect(topOf(key)).toBe((600 + 16 - 100) / 2)
})
