import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { keepTryingHook } from './keep-trying.ts'

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }))
afterEach(() => void vi.useRealTimers())

/** A screen that notes the seconds at which it was asked to read again. */
function failingScreen() {
  const tries: number[] = []
  const listeners = new Set<() => void>()
  let second = 0
  let down = false
  const useKeepTrying = keepTryingHook({
    isDown: () => down,
    subscribe: listener => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  })
  function Screen({ failing }: { failing: boolean }) {
    useKeepTrying(failing, () => void tries.push(second))
    return null
  }
  const { rerender } = render(<Screen failing />)
  return {
    tries,
    listeners,
    wait(seconds: number) {
      for (const end = second + seconds; second < end;) {
        second++
        vi.advanceTimersByTime(1000)
      }
    },
    setDown(next: boolean) {
      down = next
      for (const listener of listeners) listener()
    },
    succeed: () => rerender(<Screen failing={false} />),
  }
}

test('tries less and less often until the read succeeds', () => {
  const screen = failingScreen()
  screen.wait(61)
  expect(screen.tries).toEqual([1, 3, 7, 15, 30, 45, 60])
  screen.succeed()
  screen.wait(60)
  expect(screen.tries).toHaveLength(7)
  expect(screen.listeners.size).toBe(0)
})

test('tries at once when the connection may be back', () => {
  const screen = failingScreen()
  screen.wait(4)
  window.dispatchEvent(new Event('focus'))
  screen.wait(3)
  screen.setDown(true)
  screen.setDown(false)
  window.dispatchEvent(new Event('online'))
  screen.wait(2)
  expect(screen.tries).toEqual([1, 3, 4, 6, 7, 7, 9])
})
