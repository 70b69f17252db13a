import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from '../testing/render.tsx'
import { useClock, useToday } from './clock.ts'
import { formatDayLabel, formatRelativeTime } from './format-time.ts'

const BEFORE_MIDNIGHT = new Date(2026, 4, 3, 23, 58, 30)

beforeEach(() => void vi.useFakeTimers({ now: BEFORE_MIDNIGHT }))
afterEach(() => void vi.useRealTimers())

test('ages grow and days end while they show, by one clock that then stands still', async () => {
  const draw = vi.fn()
  const at = Date.now()
  const Age = () => useClock(() => formatRelativeTime(at))
  const Day = () => {
    draw()
    return `, ${useClock(() => formatDayLabel(at))} ${useToday().getDate()}`
  }
  const { host, rerender } = render(
    <>
      <Age />
      <Day />
    </>,
  )
  expect(host.textContent).toBe('just now, Today 3')
  expect(vi.getTimerCount()).toBe(1)
  draw.mockClear()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(host.textContent).toBe('1m ago, Today 3')
  expect(draw).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(host.textContent).toMatch(/, Yesterday 4$/)
  rerender(<p />)
  expect(vi.getTimerCount()).toBe(0)
})
