import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { MwStatusText } from '#design/type/heading.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { initialShellState, type ShellState } from '#bridge/shell-state.ts'
import { hostAdapter } from '#src/host/host-adapter.ts'
import { registerHost } from '#src/host/host.ts'
import { fakeHost } from '#src/host/testing/fake-host.ts'
import { AppFrame } from './app-frame.tsx'
import { AppRoot } from './app-root.tsx'
import { TitleBar } from './title-bar.tsx'
import { UpdateBanner } from './update-banner.tsx'

const nothing = () => {}

test('settings that can’t be read end the start, until the page is loaded again', async () => {
  fakeHost({ 'app.getStore': name => (name === 'settings' ? { theme: 'loud' } : initialShellState) })
  registerHost(hostAdapter)
  render(<AppRoot />)
  await expect.element(page.getByRole('heading')).toHaveTextContent('Something went wrong')
  await expect.element(page.getByRole('button', { name: 'Reload' })).toBeVisible()
})

test('the title bar counts what is unread, and says what its buttons do', async () => {
  const onSettings = vi.fn()
  const { rerender, host } = render(<TitleBar canGoBack onBack={nothing} onForward={nothing} onSettings={onSettings} />)
  expect(host.textContent).toBe('harborloom')
  await expect.element(page.getByRole('button', { name: 'Back' })).toBeEnabled()
  await expect.element(page.getByRole('button', { name: 'Forward' })).toBeDisabled()
  await userEvent.click(page.getByRole('button', { name: 'Settings' }))
  expect(onSettings).toHaveBeenCalledOnce()
  rerender(<TitleBar unread={3} onBack={nothing} onForward={nothing} onSettings={nothing} />)
  await expect.element(page.getByLabelText('3 unread')).toBeVisible()
})

test('what a long list hides doesn’t let the window scroll', () => {
  render(
    <AppFrame flush>
      <div style={{ height: 40, overflow: 'auto' }}>
        <div style={{ height: 5_000 }} />
        <MwStatusText>Saved</MwStatusText>
      </div>
    </AppFrame>,
  )
  expect(document.documentElement.scrollHeight).toBeLessThan(5_000)
})

const ready = { phase: 'ready' } as const
const error = { phase: 'error' } as const
test.each<[string | null, ShellState['updateStatus'], string | null, string | null]>([
  [null, null, null, null],
  ['1.2.0', { phase: 'checking' }, null, null],
  ['1.2.0', ready, 'Restart to update to harborloom 1.2.0', 'shell.installUpdate'],
  ['a1b2', { ...ready, kind: 'reload' }, 'Reload to update (a1b2)', 'shell.installUpdate'],
  [null, { phase: 'downloading', percent: 40 }, 'Downloading update: 40%', null],
  [null, { phase: 'downloading' }, 'Downloading update', null],
  [null, { ...error, message: 'No room left' }, 'No room left', 'shell.retryUpdate'],
  [null, error, 'Retry update', 'shell.retryUpdate'],
])('with the update %j in %j the banner says %j', async (update, updateStatus, label, asks) => {
  const shell = { ...initialShellState, update, updateStatus }
  const { call } = fakeHost({ 'app.getStore': () => shell })
  const { host } = render(<UpdateBanner>page</UpdateBanner>)
  await expect.poll(() => host.querySelector('[role=status]')?.textContent ?? null).toBe(label)
  const button = host.querySelector('button')
  expect(button?.disabled ?? true).toBe(asks === null)
  button?.click()
  expect(call.mock.calls.flat().filter(path => String(path).startsWith('shell.'))).toEqual(asks ? [asks] : [])
})
