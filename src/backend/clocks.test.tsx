import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { deadlineStore, useNow, useUntil } from './clocks.ts'

const START = 1_000_000
const MONTH = 30 * 24 * 3_600_000

beforeEach(() => void vi.useFakeTimers({ now: START }))
afterEach(() => void vi.useRealTimers())

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

test('ticks only while enabled', async () => {
  const Clock = ({ enabled }: { enabled: boolean }) => useNow(1000, enabled) - START
  const { host, rerender } = render(<Clock enabled />)
  await pass(2500)
  expect(host.textContent).toBe('2000')
  rerender(<Clock enabled={false} />)
  await pass(5000)
  expect(host.textContent).toBe('2500')
  expect(vi.getTimerCount()).toBe(0)
})

test.each([10, MONTH])('a deadline %i ms ahead passes once', async ahead => {
  const Deadline = () => (useUntil(START + ahead) ? 'open' : 'over')
  const { host } = render(<Deadline />)
  await pass(ahead - 1)
  expect(host.textContent).toBe('open')
  await pass(2)
  expect(host.textContent).toBe('over')
  expect(vi.getTimerCount()).toBe(0)
})

test('tells of each entry that runs out', async () => {
  const store = deadlineStore([{ until: START - 5 }, { until: START + 200 }, { until: START + 100 }])
  const ends = [store.read() - START]
  const stop = store.subscribe(() => ends.push(store.read() - START))
  await pass(150)
  expect(ends).toEqual([-5, 100])
  await pass(100)
  expect(ends).toEqual([-5, 100, 200])
  stop()
  expect(vi.getTimerCount()).toBe(0)
})
