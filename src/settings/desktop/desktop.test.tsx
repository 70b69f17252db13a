import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import type { HostAdapter } from '#src/host/host-adapter.ts'
import { registerHost } from '#src/host/host.ts'
import { defaultPreferences, getPreferences, patchPreferences } from '#src/host/preferences/preferences.ts'
import * as desktopExamples from './desktop.examples.tsx'
import { ShortcutsPage } from './shortcuts-page.tsx'

const save = vi.fn()
let permitted = true
const keysStatus = async () => ({ available: true, permitted })
const askKeyPermission = vi.fn()
beforeEach(() => {
  const host: Partial<HostAdapter> = { prefs: { watch: () => () => {}, save }, keysStatus, askKeyPermission }
  registerHost(host as HostAdapter)
  patchPreferences(defaultPreferences)
})

test('everybody can use them', () => checkExamples(desktopExamples))

const row = (name: string) => page.getByRole('button', { name })

test('a shortcut takes the keys that are pressed, and one that isn’t held needs a modifier', async () => {
  const outside = vi.fn()
  window.addEventListener('keydown', outside)
  render(<ShortcutsPage />)
  await userEvent.click(row('Toggle mute'))
  await userEvent.keyboard('m')
  expect(getPreferences().muteShortcut).toBe('')
  await expect.element(row('Toggle mute')).toHaveTextContent('Press keys…')
  await userEvent.keyboard('{Control>}{Shift>}m{/Shift}{/Control}')
  expect(getPreferences().muteShortcut).toBe('CommandOrControl+Shift+M')
  await expect.element(row('Toggle mute')).toHaveTextContent('CtrlShiftM')
  await userEvent.click(row('Toggle mute'))
  await userEvent.keyboard('{Escape}')
  await expect.element(row('Toggle mute')).toHaveTextContent('CtrlShiftM')
  await userEvent.click(row('Toggle mute'))
  await userEvent.keyboard('{Backspace}')
  expect(getPreferences().muteShortcut).toBe('')
  expect(outside).not.toHaveBeenCalled()
  window.removeEventListener('keydown', outside)
})

test('two actions never get one shortcut, and Tab moves on', async () => {
  patchPreferences({ muteShortcut: 'CommandOrControl+Shift+M', cameraShortcut: '' })
  render(<ShortcutsPage />)
  await userEvent.click(row('Toggle camera'))
  await userEvent.keyboard('{Control>}{Shift>}m{/Shift}{/Control}')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Ctrl+Shift+M is taken: Toggle mute.')
  await userEvent.keyboard('{Control>}c{/Control}')
  await expect.element(page.getByRole('alert')).toHaveTextContent('Ctrl+C is taken: Copy.')
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}')
  await expect.element(row('Toggle deafen')).toHaveFocus()
  await userEvent.keyboard('{Tab}{Tab}')
  await expect.element(row('Disconnect')).toHaveFocus()
  expect(getPreferences().cameraShortcut).toBe('')
})

test('modifiers alone can be held to talk, which turns push to talk on for good', async () => {
  render(<ShortcutsPage />)
  await userEvent.click(row('Push to talk'))
  await userEvent.keyboard('{Control>}{Alt>}{/Alt}{/Control}')
  const { pushToTalkShortcut, inputMode } = getPreferences()
  expect([pushToTalkShortcut, inputMode]).toEqual(['CommandOrControl+Alt', 'push-to-talk'])
  await userEvent.click(row('Push to talk'))
  await userEvent.keyboard('{Delete}')
  expect([getPreferences().pushToTalkShortcut, getPreferences().inputMode]).toEqual(['', 'push-to-talk'])
})

test('whoever may not hear keys elsewhere is asked, until they may', async () => {
  permitted = false
  patchPreferences({ pushToTalkShortcut: 'F8' })
  render(<ShortcutsPage />)
  await userEvent.click(page.getByRole('button', { name: 'Allow' }))
  expect(askKeyPermission).toHaveBeenCalledOnce()
  permitted = true
  window.dispatchEvent(new Event('focus'))
  await expect.element(page.getByText('Allow in the background')).not.toBeInTheDocument()
})
