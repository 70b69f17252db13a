import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { onClockJump } from './clock-jump.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a sleep is told once, and slow timers of a hidden page aren’t taken for one', () => {
  const jumped = vi.fn()
  const stop = onClockJump(jumped)
  const tickAfter = (ms: number) => {
    vi.setSystemTime(Date.now() + ms)
    vi.advanceTimersByTime(10_000)
  }
  tickAfter(50_000)
  expect(jumped).not.toHaveBeenCalled()
  tickAfter(20 * 60_000)
  tickAfter(0)
  expect(jumped).toHaveBeenCalledOnce()
  stop()
  tickAfter(20 * 60_000)
  expect(jumped).toHaveBeenCalledOnce()
})
