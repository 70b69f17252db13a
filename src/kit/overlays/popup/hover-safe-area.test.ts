import { expect, test } from 'vitest'
import { isInHoverSafeArea } from './hover-safe-area.ts'

test.each([
  ['on the trigger', 10, 10, true],
  ['in the gap, on the straight way to a corner', 40, 60, true],
  ['beside the way', 80, 40, false],
  ['beyond the popup', 150, 205, false],
  ['within the margin', -3, 10, true],
])('the pointer %s', (_, x, y, expected) => {
  const trigger = { x: 0, y: 0, width: 20, height: 20 }
  const popup = { x: 0, y: 100, width: 100, height: 100 }
  expect(isInHoverSafeArea(x, y, trigger, popup)).toBe(expected)
})
