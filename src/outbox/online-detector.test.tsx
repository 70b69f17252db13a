import { afterEach, expect, test, vi } from 'vitest'
import { createOnlineDetector } from './online-detector.ts'

afterEach(() => vi.restoreAllMocks())

test('speaks when the platform is online again or the page is shown, never while offline', () => {
  const detector = createOnlineDetector()
  const listener = vi.fn()
  detector.subscribe(listener)
  window.dispatchEvent(new Event('online'))
  document.dispatchEvent(new Event('visibilitychange'))
  expect(listener).toHaveBeenCalledTimes(2)

  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  document.dispatchEvent(new Event('visibilitychange'))
  detector.notifyOnline()
  expect(listener).toHaveBeenCalledTimes(2)

  vi.restoreAllMocks()
  detector.dispose()
  window.dispatchEvent(new Event('online'))
  expect(listener).toHaveBeenCalledTimes(2)
})
