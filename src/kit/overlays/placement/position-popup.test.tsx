import { afterEach, expect, test, vi } from 'vitest'
import type { Anchor } from './anchor-box.ts'
import type { PlacementOptions } from './placement-options.ts'
import { positionPopup } from './position-popup.ts'

const cleanups: (() => void)[] = []
afterEach(() => {
  for (const end of cleanups.splice(0)) end()
})

function box(style: string, parent: Element = document.body) {
  const element = parent.appendChild(document.createElement('div'))
  element.style.cssText = `box-sizing: border-box; ${style}`
  cleanups.push(() => element.remove())
  return element
}
const anchorAt = (x: number, y: number, parent?: Element) =>
  box(`position: absolute; left: ${x}px; top: ${y}px; width: 100px; height: 20px`, parent)

function place(anchor: Anchor, popup: HTMLElement, options: PlacementOptions = {}, onHidden = () => {}) {
  const positioning = positionPopup(() => anchor, popup, options, onHidden)
  cleanups.push(positioning)
  return positioning
}
const cornerOf = (element: Element) => {
  const { x, y } = element.getBoundingClientRect()
  return [Math.round(x), Math.round(y)]
}

test('the browser keeps a plain popup at its anchor, also when that moves', async () => {
  const anchor = anchorAt(50, 60)
  const popup = box('width: 80px; height: 40px')
  const stop = place(anchor, popup)
  expect(cornerOf(popup)).toEqual([50, 84])
  expect(popup.style.getPropertyValue('position-anchor')).toBe(anchor.style.getPropertyValue('anchor-name'))
  anchor.style.left = '90px'
  await expect.poll(() => cornerOf(popup)).toEqual([90, 84])
  expect(popup.dataset.side).toBe('bottom')
  stop()
  expect(anchor.style.getPropertyValue('anchor-name')).toBe('')
})

test('an animated popup is measured, and does not fly in from the corner', async () => {
  const anchor = anchorAt(50, 60)
  const popup = box('width: 80px; height: 40px; transition: all 5s; scale: 0.5')
  place(anchor, popup, { side: 'right', align: 'center' })
  expect(popup.style.getPropertyValue('position-anchor')).toBe('')
  expect([popup.style.left, popup.style.top]).toEqual(['154px', '50px'])
  expect(getComputedStyle(popup).left).toBe('154px')
})

test('a popup in a scaled container lands at its anchor', () => {
  const container = box('position: absolute; left: 30px; top: 10px; width: 400px; height: 400px; scale: 0.5')
  const anchor = anchorAt(100, 100, container)
  const popup = box('width: 80px; height: 40px', container)
  place(anchor, popup)
  const { left, bottom } = anchor.getBoundingClientRect()
  expect(cornerOf(popup)).toEqual([Math.round(left), Math.round(bottom + 2)])
  expect(popup.style.getPropertyValue('--anchor-width')).toBe('100px')
})

test('a hidden anchor is reported, a removed one is not', async () => {
  const onHidden = vi.fn()
  const [hidden, removed] = [anchorAt(50, 60), anchorAt(50, 160)]
  const popups = [box('width: 80px; height: 40px'), box('width: 80px; height: 40px')] as const
  place(hidden, popups[0], {}, onHidden)
  place(removed, popups[1], {}, () => onHidden('removed'))
  removed.remove()
  hidden.style.display = 'none'
  await expect.poll(() => onHidden.mock.calls).toEqual([[]])
  expect(popups.map(cornerOf)).toEqual([
    [50, 84],
    [50, 184],
  ])
})

test('an arrow points at the anchor as far as the corner allows', () => {
  const popup = box('width: 200px; height: 40px; transition: opacity 1s')
  const arrow = box('width: 10px; height: 10px', popup)
  const positioning = place({ x: 50, y: 60, width: 4, height: 20 }, popup, { arrow })
  expect(arrow.style.left).toBe('6px')
  expect(arrow.dataset.arrowClamped).toBe('')
  expect(popup.style.getPropertyValue('--transform-origin')).toBe('0px 0px')
  positioning.place()
  expect(arrow.style.left).toBe('6px')
})

test('a popup follows a caret', async () => {
  const caret = { x: 20, y: 30, width: 0, height: 16 }
  const popup = box('width: 80px; height: 40px')
  place({ getBoundingClientRect: () => caret }, popup)
  expect(cornerOf(popup)).toEqual([20, 50])
  caret.x = 60
  await expect.poll(() => cornerOf(popup)).toEqual([60, 50])
})

test('a popup whose content comes late moves to where more of it shows', async () => {
  const popup = box('width: 80px; max-height: var(--available-height); overflow: auto')
  place(anchorAt(50, 100), popup, { side: 'top' })
  expect(popup.dataset.side).toBe('top')
  box(`height: ${innerHeight}px`, popup)
  await expect.poll(() => popup.dataset.side).toBe('bottom')
  await expect.poll(() => popup.clientHeight).toBeGreaterThan(innerHeight / 2)
  expect(cornerOf(popup)).toEqual([50, 124])
})
