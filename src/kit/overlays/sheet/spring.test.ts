import { expect, test } from 'vitest'
import { settleTime, springEasing, springMotion } from './spring.ts'

test('a spring at rest 300 px from its target settles as its easing says', () => {
  const spring = springMotion(0.34, 1, -300, 0)
  const duration = settleTime(spring)
  const values = springEasing(spring, 0, 300, duration).slice('linear('.length, -1).split(', ')
  expect(duration).toBe(469)
  expect(values.slice(0, 4)).toEqual(['0', '0.0107', '0.0387', '0.0789'])
  expect(values).toHaveLength(58)
  expect(values.at(-1)).toBe('1')
})

test.each([0.5, 1, 1.5])('with a damping ratio of %s the speed is that of the position', dampingRatio => {
  const { position, velocity } = springMotion(0.34, dampingRatio, 100, -0.7)
  expect(position(0)).toBeCloseTo(100)
  expect(velocity(0)).toBeCloseTo(-0.7)
  for (const time of [10, 80, 200]) {
    expect((position(time + 0.01) - position(time - 0.01)) / 0.02).toBeCloseTo(velocity(time), 4)
  }
  expect(Math.abs(position(2000))).toBeLessThan(0.5)
})
