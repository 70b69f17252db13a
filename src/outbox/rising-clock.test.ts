import { afterEach, expect, test, vi } from 'vitest'
import { risingClock } from './rising-clock.ts'

afterEach(() => void vi.useRealTimers())

test('times rise within a millisecond, after those of others, and when the clock is set back', () => {
  vi.useFakeTimers({ now: 1000 })
  const clock = risingClock()
  const times = [clock(), clock(), clock(5000)]
  vi.setSystemTime(10)
  times.push(clock())
  vi.setSystemTime(9000)
  times.push(clock())
  expect(times).toEqual([1000, 1001, 5001, 5002, 9000])
})
