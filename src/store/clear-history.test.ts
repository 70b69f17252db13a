import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createClearHistory } from './clear-history.ts'

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: 1000 }))
afterEach(() => void vi.useRealTimers())

test.each([
  { clear: 'before the window opened', clearedAt: 900, admitted: true, forgotten: [] },
  { clear: 'stamped before the clock was set back', clearedAt: 99_000, admitted: true, forgotten: [] },
  { clear: 'before the write began', clearedAt: 1500, admitted: true, forgotten: [[1500]] },
  { clear: 'after the write began', clearedAt: 2500, admitted: false, forgotten: [[]] },
])('judges a write by a clear $clear', ({ clearedAt, admitted, forgotten }) => {
  const forget = vi.fn()
  const history = createClearHistory(forget)
  vi.setSystemTime(2000)
  const start = history.begin()
  vi.setSystemTime(3000)

  const stored = { epoch: 4, at: clearedAt }
  expect([history.admits(start, stored), history.admits(start, stored)]).toEqual([admitted, admitted])
  expect(forget.mock.calls).toEqual(forgotten)
  expect(history.accepts({ dbEpoch: 3, sentAt: 2999 })).toBe(false)
  expect(history.accepts({ dbEpoch: 4, sentAt: 2999 })).toBe(true)
})
