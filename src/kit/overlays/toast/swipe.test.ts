import { expect, it } from 'vitest'
import { dampedOffset, swipeDirection } from './swipe.ts'

it.each([
  ['a slow short swipe', 35, 0.1, undefined],
  ['a slow long swipe', 40, 0, 'right'],
  ['a fast short swipe', 20, 0.5, 'right'],
  ['a fast twitch', 8, 2, undefined],
  ['a swipe that is thrown back', 20, -0.5, undefined],
  ['a swipe the other way', -90, -2, undefined],
] as const)('%s of %s px at %s px/ms dismisses: %s', (_, offset, velocity, direction) => {
  expect(swipeDirection(offset, velocity, 'x', ['down', 'right'])).toBe(direction)
})

it('lets a toast follow only where it may go', () => {
  expect(dampedOffset(100, 'y', ['down'])).toBe(100)
  expect(dampedOffset(-100, 'y', ['down'])).toBeCloseTo(-13.03, 2)
})
