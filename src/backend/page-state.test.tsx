import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { useMediaQuery, useOnline } from './page-state.ts'

afterEach(() => void vi.restoreAllMocks())

test('follows the connection and the width of the window', async () => {
  function Screen() {
    return `${useOnline() ? 'online' : 'offline'}, ${useMediaQuery('(max-width: 500px)') ? 'narrow' : 'wide'}`
  }
  await page.viewport(800, 600)
  const { host } = render(<Screen />)
  expect(host.textContent).toBe('online, wide')

  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  window.dispatchEvent(new Event('offline'))
  await page.viewport(400, 600)
  await expect.poll(() => host.textContent).toBe('offline, narrow')
})
