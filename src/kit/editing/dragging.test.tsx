import { afterEach, beforeEach, expect, test } from 'vitest'
import { createDragPreview } from './drag-preview.ts'
import { createEdgeScroller } from './edge-scroller.ts'

let host: HTMLElement
beforeEach(() => {
  host = document.body.appendChild(document.createElement('div'))
})
afterEach(() => host.remove())

const frames = async (count: number) => {
  for (let frame = 0; frame < count; frame++) await new Promise(requestAnimationFrame)
}
const find = (selector: string) => {
  const element = host.querySelector<HTMLElement>(selector)
  if (!element) throw new Error(`There is no ${selector}.`)
  return element
}

test('scrolls what is under the pointer, the faster the nearer to its edge', async () => {
  host.innerHTML = `
    <div id="outer" style="position: fixed; inset: 0 auto auto 0; width: 300px; height: 300px; overflow: auto">
      <div id="inner" style="height: 90px; overflow: auto; scroll-behavior: smooth"><div style="height: 200px"></div></div>
      <div style="height: 900px"></div>
    </div>
    <div id="dragged" style="position: fixed; inset: 0 auto auto 0; width: 300px; height: 300px"></div>`
  const [outer, inner, dragged] = ['#outer', '#inner', '#dragged'].map(find)
  const steps: number[] = []
  const scroller = createEdgeScroller({ ignore: () => dragged, onScroll: () => steps.push(inner?.scrollTop ?? 0) })
  outer?.scrollTo({ top: 500 })
  scroller.update(150, 10)
  await expect.poll(() => steps.length).toBeGreaterThan(1)
  scroller.stop()
  const { scrollTop = 0 } = outer ?? {}
  expect((500 - scrollTop) / steps.length).toBeCloseTo(14, 0)
  await frames(2)
  expect(outer?.scrollTop).toBe(scrollTop)

  // What is at its end leaves the scrolling to what is around it.
  outer?.scrollTo({ top: 20 })
  scroller.update(150, 5)
  await expect.poll(() => outer?.scrollTop).toBe(0)
  steps.length = 0
  scroller.update(150, 80)
  await expect.poll(() => inner?.scrollTop).toBe(110)
  expect(steps[0]).toBe(12)
  scroller.stop()
})

test('a preview looks like the element, follows the pointer and does not meddle with the page', () => {
  host.innerHTML = `
    <ul style="color: rgb(1, 2, 3); position: absolute; top: 40px; left: 30px; width: 200px; margin: 0">
      <li id="row" tabindex="0" style="padding: 4px 8px; list-style: none">
        <input id="choice" type="radio" name="choice" checked><input name="text">
      </li>
    </ul>`
  const row = find('#row')
  const { width, height } = row.getBoundingClientRect()
  const preview = createDragPreview(row, { x: 50, y: 50 })
  preview.move(60, 45)
  expect(find('#choice')).toHaveProperty('checked', true)
  expect(document.querySelectorAll('#row, #choice')).toHaveLength(2)
  expect(preview.el.querySelector('[name=text]')).not.toBeNull()
  expect(preview.el.matches('[aria-hidden=true][data-drag-preview]:not([tabindex]):popover-open')).toBe(true)
  expect(preview.el.inert).toBe(true)
  const box = preview.el.getBoundingClientRect()
  expect(box).toMatchObject({ width, height, left: row.getBoundingClientRect().left + 10, top: 35 })
  expect(getComputedStyle(preview.el)).toMatchObject({
    color: 'rgb(1, 2, 3)',
    paddingLeft: '8px',
    borderTopWidth: '0px',
  })
  preview.remove()
  expect(document.querySelector('[data-drag-preview]')).toBeNull()
})
