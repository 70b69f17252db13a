import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ViewState } from '#src/records/view.ts'
import { warmOnce } from './warm-once.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function fakeView() {
  let state: ViewState = { status: 'ready' }
  const refresh = vi.fn(async () => {})
  return { refresh, getSnapshot: () => state, fail: () => (state = { status: 'error', error: new Error('Offline') }) }
}

test('what was read just now isn’t read again, unless that failed', async () => {
  const memory = new Map<string, number>()
  const view = fakeView()
  await warmOnce(memory, 'server:s1', view)
  await warmOnce(memory, 'server:s1', view)
  expect(view.refresh).toHaveBeenCalledTimes(1)
  view.fail()
  await warmOnce(memory, 'server:s1', view)
  expect(view.refresh).toHaveBeenCalledTimes(2)
  vi.advanceTimersByTime(5_000)
  await warmOnce(memory, 'server:s1', fakeView())
  expect(view.refresh).toHaveBeenCalledTimes(2)
})

test('nobody waits long for a slow read', async () => {
  const view = fakeView()
  view.refresh.mockReturnValue(new Promise(() => {}))
  const warmed = vi.fn()
  void warmOnce(new Map(), 'server:s1', view).then(warmed)
  await vi.advanceTimersByTimeAsync(3_999)
  expect(warmed).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(warmed).toHaveBeenCalled()
})
