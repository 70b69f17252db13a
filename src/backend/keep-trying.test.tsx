import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { useKeepTrying } from './keep-trying.ts'
import { createSessionState } from './session-state.ts'

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }))
afterEach(() => void vi.useRealTimers())

/** A screen that notes the seconds at which it was asked to read again. */
function failingScreen() {
  const tries: number[] = []
  let second = 0
  function Screen({ failing }: { failing: boolean }) {
    useKeepTrying(failing, () => void tries.push(second))
    return null
  }
  const { rerender } = render(<Screen failing />)
  return {
    tries,
    async wait(seconds: number) {
      for (const end = second + seconds; second < end;) {
        second++
        await vi.advanceTimersByTimeAsync(1000)
      }
    },
    succeed: () => rerender(<Screen failing={false} />),
  }
}

test('tries less and less often until the read succeeds', async () => {
  const screen = failingScreen()
  await screen.wait(61)
  expect(screen.tries).toEqual([1, 3, 7, 15, 30, 45, 60])
  screen.succeed()
  await screen.wait(60)
  expect(screen.tries).toHaveLength(7)
})

test.each([
  ['the window gets the focus', () => window.dispatchEvent(new Event('focus'))],
  ['a stream is back', () => [true, false].forEach(createSessionState().setStreamDown)],
])('tries at once when %s', async (_, comeBack) => {
  const screen = failingScreen()
  await screen.wait(4)
  comeBack()
  await vi.advanceTimersByTimeAsync(0)
  await screen.wait(7)
  expect(screen.tries).toEqual([1, 3, 4, 6, 10])
})
