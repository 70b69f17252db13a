import { expect, test } from 'vitest'
import { swipeKeyStep } from './swipe-key-step.ts'
import { opensAfterSwipe, signOf, swipedSide, swipeTo } from './swipe-offset.ts'

test.each([
  ['released before half way', 39, 0, false],
  ['released half way', 40, 0, true],
  ['flung open early', 10, 0.3, true],
  ['flung shut late', 75, -0.3, false],
  ['flung open to the left', -10, -0.5, true],
])('a row %s', (_, x, velocity, opens) => expect(opensAfterSwipe(x, velocity, 80)).toBe(opens))

test('a row follows less and less past its actions, and further where it can be swiped away', () => {
  expect(swipeTo(-80, 300, 80, undefined)).toEqual({ x: -80, full: false })
  const beyond = [100, 200, 10_000].map(x => swipeTo(x, 300, 80, undefined).x)
  expect(beyond.map(Math.round)).toEqual([91, 134, 364])
  expect(swipeTo(179, 300, 80, 180)).toEqual({ x: 179, full: false })
  expect(swipeTo(-180, 300, 80, 180)).toEqual({ x: -180, full: true })
})

test('actions lie in reading direction', () => {
  for (const rtl of [false, true]) {
    for (const side of ['start', 'end'] as const) expect(swipedSide(signOf(side, rtl), rtl)).toBe(side)
  }
  expect(swipedSide(10, false)).toBe('start')
})

test.each([
  ['to the content from the row', { way: 1, focused: -1 }, 'close'],
  ['to the actions from the row', { way: -1, focused: -1 }, 0],
  ['on to the next action', { way: 1, focused: 0 }, 1],
  ['out of the last one, to the content', { way: 1, focused: 1 }, 'close'],
  ['against the edge', { way: -1, focused: 0 }, 0],
  ['on to the next action from right to left', { way: -1, slid: -1, rtl: true, focused: 0 }, 1],
] as const)('an arrow key leads %s', (_, press, step) => {
  expect(swipeKeyStep({ rtl: false, slid: 1, count: 2, ...press })).toBe(step)
})
