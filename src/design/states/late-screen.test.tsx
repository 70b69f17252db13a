import { type ComponentType, startTransition, Suspense, useState } from 'react'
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

test('a screen that comes while it is drawn is waited for without a complaint', async () => {
  const complain = vi.spyOn(console, 'error')
  const Late = lateScreen(async () => Screen)
  function Page() {
    const [isOpen, open] = useState(false)
    return isOpen ? <Late name="Ana" /> : <button onClick={() => startTransition(() => open(true))}>Open</button>
  }
  const { host } = render(<Page />)
  host.querySelector('button')?.click()
  await expect.poll(() => host.textContent).toBe('Here is Ana')
  expect(complain).not.toHaveBeenCalled()
  vi.restoreAllMocks()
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
