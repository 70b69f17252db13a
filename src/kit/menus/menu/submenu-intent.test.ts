import { expect, test, vi } from 'vitest'
import { createSubmenuIntent, isOnItsWay } from './submenu-intent.ts'

const submenu = { left: 100, right: 200, top: 50, bottom: 150 }

test.each([
  ['straight on', [0, 60], [50, 60], true],
  ['down to a lower item of the submenu', [0, 60], [50, 100], true],
  ['along the edge', [0, 60], [0, 60], true],
  ['past the submenu', [0, 60], [50, 20], false],
  ['slightly back', [50, 60], [49, 60], true],
  ['back', [50, 60], [48, 60], false],
])('the pointer goes %s', (_, [lastX = 0, lastY = 0], [x = 0, y = 0], expected) => {
  expect(isOnItsWay({ x: 0, y: 60 }, { x: lastX, y: lastY }, { x, y }, submenu)).toBe(expected)
})

test('a submenu on the left is approached from the right', () => {
  expect(isOnItsWay({ x: 300, y: 60 }, { x: 300, y: 60 }, { x: 250, y: 80 }, submenu)).toBe(true)
  expect(isOnItsWay({ x: 300, y: 60 }, { x: 300, y: 60 }, { x: 350, y: 60 }, submenu)).toBe(false)
})

test('who rests on the way means what is there', () => {
  vi.useFakeTimers()
  const intent = createSubmenuIntent()
  const target = { getBoundingClientRect: () => submenu } as unknown as Element
  const onRest = vi.fn()
  intent.start({ x: 0, y: 60 }, target)
  expect(intent.contains({ x: 20, y: 60 }, onRest)).toBe(true)
  vi.advanceTimersByTime(200)
  expect(intent.contains({ x: 40, y: 60 }, onRest)).toBe(true)
  vi.advanceTimersByTime(299)
  expect(onRest).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(onRest).toHaveBeenCalledTimes(1)
  expect(intent.contains({ x: 60, y: 60 }, onRest)).toBe(false)
  vi.useRealTimers()
})
