import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createToastTimers, type TimedToast } from './toast-timers.ts'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const toast = (id: string, fields: Partial<TimedToast> = {}): TimedToast => ({
  id,
  version: 1,
  duration: 5000,
  held: false,
  ...fields,
})
const setup = (closes: () => boolean = () => true) => {
  const expired: string[] = []
  const timers = createToastTimers(id => {
    expired.push(id)
    return closes()
  })
  const show = (visible: readonly TimedToast[], others: readonly string[] = []) =>
    timers.update(visible, new Set([...visible.map(({ id }) => id), ...others]))
  return { expired, timers, show }
}

it('counts on where it paused, once every reason to pause is gone', () => {
  const { expired, timers, show } = setup()
  show([toast('a')])
  vi.advanceTimersByTime(2000)
  timers.pause('hover')
  timers.pause('hover')
  timers.pause('focus')
  vi.advanceTimersByTime(9000)
  timers.resume('hover')
  expect(timers.isPaused()).toBe(true)
  timers.resume('focus')
  expect(timers.remaining('a')).toBe(3000)
  vi.advanceTimersByTime(2999)
  expect(expired).toEqual([])
  vi.advanceTimersByTime(1)
  expect(expired).toEqual(['a'])
})

it('keeps the rest of the time for a toast that is held or pushed out, and starts anew for a new version', () => {
  const { timers, show } = setup()
  show([toast('a'), toast('b')])
  vi.advanceTimersByTime(1000)
  show([toast('b', { held: true })], ['a'])
  vi.advanceTimersByTime(1000)
  expect([timers.remaining('a'), timers.remaining('b')]).toEqual([4000, 4000])
  show([toast('a'), toast('b', { version: 2, duration: 6000 })])
  vi.advanceTimersByTime(1000)
  expect([timers.remaining('a'), timers.remaining('b')]).toEqual([3000, 5000])
  show([toast('b', { version: 2 })])
  expect(timers.remaining('a')).toBeUndefined()
})

it('starts the full time again for a toast that refused to close', () => {
  const { expired, timers, show } = setup(() => false)
  show([toast('a')])
  vi.advanceTimersByTime(5000)
  expect(timers.remaining('a')).toBe(5000)
  vi.advanceTimersByTime(5000)
  expect(expired).toEqual(['a', 'a'])
  timers.destroy()
  expect(vi.getTimerCount()).toBe(0)
})

it('never ends what is to stay', () => {
  const { expired, show } = setup()
  show([toast('a', { duration: Infinity }), toast('b', { duration: Number.MAX_SAFE_INTEGER })])
  vi.advanceTimersByTime(60_000)
  expect(expired).toEqual([])
})
