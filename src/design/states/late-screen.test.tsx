import { type ComponentType, Suspense } from 'react'
import { expect, test, vi } from 'vitest'
import { Shield } from '#design/states/shield.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { lateScreen } from './late-screen.tsx'

const Screen = ({ name }: { readonly name: string }) => `Here is ${name}`
const shown = (Late: ComponentType<{ readonly name: string }>, revision = 0) => (
  <Shield fallback="Broken" revision={revision}>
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

test('a load that fails is tried again when somebody asks, not by itself', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const load = vi.fn(async () => Screen).mockRejectedValueOnce(new TypeError('Offline'))
  const Late = lateScreen(load)
  const { host, rerender } = render(shown(Late))
  await expect.poll(() => host.textContent).toBe('Broken')
  expect(load).toHaveBeenCalledOnce()
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 2_000)
  rerender(shown(Late, 1))
  await expect.poll(() => host.textContent).toBe('Here is Ana')
  vi.restoreAllMocks()
})
