import { expect, it } from 'vitest'
import { createVelocityTracker, fitVelocity } from './velocity.ts'

it.each([
  ['nothing from one sample', [3], [5], 0],
  ['the slope of a line', [0, 10, 20], [0, 5, 10], 0.5],
  ['nothing from one moment', [7, 7], [0, 5], 0],
  ['the slope at the end of a parabola', [0, 10, 20, 30], [0, 100, 400, 900], 60],
  ['the slope of many samples in two moments', [0, 0, 10, 10], [0, 0, 5, 5], 0.5],
])('fits %s', (_, times, positions, velocity) => {
  expect(fitVelocity(times, positions)).toBeCloseTo(velocity, 9)
})

it.each<[string, readonly (readonly [time: number, position: number])[], number, number]>([
  ['a steady move', [[0, 0], [10, 10], [20, 20]], 30, 1], // prettier-ignore
  [
    'a pointer that rested',
    [
      [0, 0],
      [10, 50],
    ],
    51,
    0,
  ],
  [
    'what lies long back',
    [
      [0, 900],
      [100, 0],
      [110, 5],
    ],
    110,
    0.5,
  ],
  [
    'a second sample of the same time',
    [
      [0, 0],
      [10, 10],
      [10, 500],
    ],
    10,
    1,
  ],
  [
    'a speed that no hand has',
    [
      [0, 0],
      [10, -900],
    ],
    10,
    -8,
  ],
])('reads the velocity of %s', (_, samples, now, velocity) => {
  const tracker = createVelocityTracker()
  for (const [time, position] of samples) tracker.add(time, position)
  expect(tracker.velocity(now)).toBeCloseTo(velocity, 9)
})

it('keeps the newest samples, and forgets them when told', () => {
  const tracker = createVelocityTracker({ capacity: 3, horizon: 1000 })
  for (const [time, position] of [
    [0, 700],
    [10, 0],
    [20, 10],
    [30, 20],
  ] as const)
    tracker.add(time, position)
  expect(tracker.velocity(30)).toBeCloseTo(1, 9)
  tracker.reset()
  tracker.add(5, 0)
  expect(tracker.velocity(5)).toBe(0)
})
