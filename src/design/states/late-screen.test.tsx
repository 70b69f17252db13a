import { type ComponentType, Suspense } from 'react'
import { expect, test, vi } from 'vitest'
import { Shield } from '#design/states/shield.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { lateScreen } from './late-screen.tsx'

const Screen = ({ name }: { readonly name: string }) => `Here is ${name}`
const shown = (Late: ComponentType<{ readonly name: string }>) => (
  <Shield fallback="Broken">
    <Suspense fallback="Wait">
      <Late name="Ana" />
    </Suspense>
  </Shield>
)

test('a screen that was fetched before shows at once', async () => {
  const load = vi.fn(async () => Screen)
  const Late = lateScreen(load)
  await Late.preload()
  const { host } = render(shown(Late))
  expect([host.textContent, load.mock.calls.length]).toEqual(['Here is Ana', 1])
})

test('what can’t be loaded takes only its own place, and shows once it can', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const load = vi.fn(async () => Screen).mockRejectedValueOnce(new TypeError('Offline'))
  const { host } = render(shown(lateScreen(load)))
  await expect.poll(() => load.mock.calls.length).toBe(1)
  expect(host.textContent).toBe('Wait')
  dispatchEvent(new Event('online'))
  await expect.poll(() => host.textContent).toBe('Here is Ana')
  vi.restoreAllMocks()
})
