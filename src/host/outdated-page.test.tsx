import { expect, test, vi } from 'vitest'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { watchOutdatedPage } from './outdated-page.ts'

test('a page whose late parts are gone offers to reload, once there is a connection', async () => {
  const ask = vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const needPart = () => window.dispatchEvent(new Event('vite:preloadError'))
  watchOutdatedPage()
  needPart()
  await expect.poll(() => ask.mock.settledResults[0]?.type).toBe('rejected')
  expect(defaultToaster.toasts()).toEqual([])
  ask.mockResolvedValueOnce(new Response('<!doctype html>'))
  await expect.poll(() => needPart() && defaultToaster.toasts()[0]?.action?.label).toBe('Reload')
  vi.restoreAllMocks()
})
